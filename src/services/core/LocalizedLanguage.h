#pragma once

#include <cstdint>

#include "base/Enum.h"

// The languages that the game's texts and voices exist in. The name is also that of their folders.
ENUM(LocalizedLanguage, int32_t, en_US, de_DE, es_ES, es_MX, fr_FR, it_IT, pl_PL, pt_BR, ru_RU, tr_TR);
