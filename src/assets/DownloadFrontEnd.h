#pragma once

#include <optional>
#include <string>

#include "base/Neighbour.h"
#include "services/core/LocalizedLanguage.h"

// The player's settings and the usual dialog, as far as downloads need them.
class DownloadFrontEnd : public Neighbour<DownloadFrontEnd> {
public:
    // None until the settings are there.
    virtual std::optional<LocalizedLanguage> GetCurrentLanguage() { return std::nullopt; }
    // The player may play, but not all content is downloaded.
    virtual void SetMinimumAssetsInstalled(bool /*areInstalled*/) {}
    // Shows the texts in the usual dialog.
    virtual void ShowMessage(const std::string& /*titleKey*/, const std::string& /*textKey*/) {}
};
