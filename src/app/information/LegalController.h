#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/Ref.h"
#include "engine/Routine.h"
#include "engine/net/ExpectedAnswer.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"

class LongScroll;

// Knows the legal documents of a country. Each window that needs them keeps one.
class LegalController {
public:
    using Documents = std::optional<LegalDocumentsResponse>;
    using Entry = std::optional<LegalDocumentsResponse::LegalDocEntry>;

    // By the country's two letters; empty: for wherever the player is. None when they cannot be had.
    // A load that a newer one has replaced is not answered.
    void LoadLegalDocuments(const std::string& countryCode, std::function<void(const Documents&)> callback);
    std::optional<std::vector<int32_t>> GetCachedLegalDocumentIds() const;
    void GetLegalDocEntry(const std::string& countryCode, LegalTextType legalTextType,
                          std::function<void(const Entry&)> urlCallback);
    void ClearCache();

    // In place of the one before. The download ends with the routine.
    static Routine ShowDocument(std::string url, Ref<LongScroll> view, Ref<SceneObject> loadingUi);

private:
    Documents _legalDocs;
    std::string _countryCode;
    ExpectedAnswer _answer;
};
