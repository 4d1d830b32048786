#pragma once

#include <utility>

#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// Sends one of the sign-ons of AuthBase, and tells which build asks.
template <class SignOn>
void PostSignOn(SignOn body, const std::string& path, const OrvoAuthRequest& request,
                AuthBase::ResultCallback callback) {
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    body.SetBuild(request.ServicesSettings, request.AuthDevSettings);
    HTTPUtils::Post(body, request.AccountEndPoint, path, std::nullopt, AuthBase::WithSession(std::move(callback)));
}
