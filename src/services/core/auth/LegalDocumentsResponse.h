#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "services/core/HTTPUtils.h"

// Legal documents, in the order in which the player is asked.
struct LegalDocumentsResponse : HTTPUtils::BaseResult {
    DESCRIBED(LegalDocumentsResponse, HTTPUtils::BaseResult)

    struct LegalDocEntry {
        DESCRIBED(LegalDocEntry)

        // "EULA", "ToS", "PP", "CoC".
        std::string doctype;
        std::string full_name;
        int32_t id = 0;
        // Where its text stands.
        std::string url;
    };

    std::vector<LegalDocEntry> items;
};
