#pragma once

#include <string>

#include "base/Neighbour.h"
#include "services/core/LanguageCode.h"

// The texts in the player's language.
class ClientTexts : public Neighbour<ClientTexts> {
public:
    virtual LanguageCode GetCurrentLanguageForServices() { return LanguageCode::en; }
    // The texts that the player sees before the sign-on were loaded, or cannot be.
    virtual bool IsLoginTextDataLoadAttemptCompleted() { return true; }
    virtual std::string GetText(const std::string& key) { return key; }
    // False for a key without a text, or what is no key at all.
    virtual bool TryGetText(const std::string& /*key*/, std::string& /*text*/) { return false; }
};
