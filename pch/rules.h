// Precompiled for the configuration and the rules. Only what nearly all of them include and what seldom changes.
#include "std.h"
//
#include "base/ClassWide.h"
#include "base/Enum.h"
#include "base/Fields.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Math.h"
#include "base/Text.h"
#include "match/protocol/PlayerService.pb.h"
