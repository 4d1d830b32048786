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

    // The country is given by its two letters, or left empty for wherever the player is. Answers none when the
    // documents cannot be had, and nothing when a newer load has taken the place of this one.
    void LoadLegalDocuments(const std::string& countryCode, std::function<void(const Documents&)> callback);
    std::optional<std::vector<int32_t>> GetCachedLegalDocumentIds() const;
    void GetLegalDocEntry(const std::string& countryCode, LegalTextType legalTextType,
                          std::function<void(const Entry&)> urlCallback);
    void ClearCache();

    // Shows a document in place of the one before. To stop the routine also stops the download.
    static Routine ShowDocument(std::string url, Ref<LongScroll> view, Ref<SceneObject> loadingUi);

private:
    Documents _legalDocs;
    std::string _countryCode;
    ExpectedAnswer _answer;
};
