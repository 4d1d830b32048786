#include "services/core/SourceControlVersion.h"

#include <algorithm>

#include "base/Format.h"
#include "services/core/ServicesManager.h"

uint32_t SourceControlVersion::GetChangelist() {
    return std::max({ChangeList, DevChangeList, QaChangeList, ReleaseChangeList});
}

std::string SourceControlVersion::GetVersionString() {
    return ServicesManager::AllowTP() ? Format("Qa {0}.{1}", QaChangeList, DevChangeList)
                                      : std::to_string(GetChangelist());
}
