#pragma once

#include <functional>
#include <string>

#include "base/Neighbour.h"
#include "engine/device/Browser.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"

// The windows about the player's account and its legal documents.
class AccountWindows : public Neighbour<AccountWindows> {
public:
    using AddressCallback = std::function<void(const std::string& url)>;

    // The address is empty when there is no such document for that country.
    virtual void GetLegalDocument(const std::string& /*country*/, LegalTextType, AddressCallback callback) {
        callback("");
    }
    virtual void ShowLegalText(const std::string& url, bool /*showEsrb*/) { Browser::Open(url); }
};
