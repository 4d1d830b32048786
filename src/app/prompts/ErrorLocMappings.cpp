/*
 * Finds the text key for a result code by going through a table from top to bottom. A code can
 * miss a text in two ways: its row has an empty key, or no row lists it. Both give an empty
 * string, for which `ErrorHandler` shows the name of the code, but only the second can write an
 * error to the log.
 */
#include "app/prompts/ErrorLocMappings.h"

#include <algorithm>
#include <vector>

#include "base/Log.h"

namespace {

using enum ResultCode;

// A new code belongs in exactly one row, as a second mention further down would have no effect.
// The vectors are filled while the program starts, so the initialiser of another global must not
// rely on this table.
const struct {
    // Empty for codes that are known to have no text. Listing them keeps the log quiet.
    const char* Key;
    // The codes that share the text.
    std::vector<ResultCode> Codes;
} Rows[] = {
    {"error.generic.checkInternet", {FailedConfigFetch}},
    {"Error.Accounts.GeneralError", {MissingConfigData}},
    {"error.steam.credentials.restart", {SteamNotAvailable}},
    {"login.authError",
     {DevAuthFailed, SteamAuthFailed, OrvoAuthFailed, VantorLoginFailed, AnonymousOrvoAuthFailed,
      OrvoGetLegalDocumentsFailure, OrvoAcceptLegalDocumentsUnknownFailure, OrvoAcceptLegalDocumentsUnauthorizedAccess,
      OrvoAnonymousAccountCreationFailed, VantorLoginUnexpectedUserId, LoginTokenNotFound,
      ClientiOSGameCenterUnknownError, ClientiOSGameCenterAuthFailure, ClientiOSGameCenterIdentityFailure,
      ClientiOSGameCenterPluginInternalError, ClientiOSGameCenterInvalidIdentityData, ClientLoginCancelled,
      ClientBadAuthToken}},
    {"Error.Accounts.InvalidLoginOrPassword", {OrvoAuthInvalidLoginCredentials, UpgradeAccountInvalidPassword}},
    {"login.connectionError.upgradeClient", {InvalidBuildComponent, ClientHttpErrorUpgradeRequired}},
    {"login.authenticationError.message.deactivated", {BannedAccount}},
    {"accountCreation.username.taken", {UpgradeAccountUsernameTaken}},
    {"error.nso.linking.android", {LinkAccountObjectAlreadyExists}},
    {"matchmaking.error",
     {MatchReserveFailed, MatchFailedReservationFetch, MatchDeckNotFound, MatchFailedCancel, MatchRefreshFailed}},
    {"matchmaking.error.invalidDeck", {MatchDeckInvalid}},
    {"login.throttle.serverdown", {DownForMaintenance}},
    {"gameaccount.link.conflict.android", {LinkAccountConflict}},
    {"gameaccount.resolve.unknownerror", {ResolveAccountUnknownFailure}},
    {"444dd635a4635e046869df61755896f3", {ClientGooglePlayRequestServerAuthCodeFailure}},
    {"d96f18176cd64a14f9d544ee4efd8dcb", {ClientiOSGameCenterLoginCancelled}},
    {"login.error.signLegalDocs.unspecific", {ClientHttpErrorUnavailableForLegalReasons}},
    {"legalDocs.error.title", {ClientGetEulaUnknownError}},
    {"legalDocs.userRejectedDocError", {ClientUserRejectedDocError}},
    {"commerce.error.purchase.unspecific", {ClientDigitalRiverRedirectException}},
    {"",
     {HTTPInternalError, HTTPError, InternalError, Unauthorized, NotYetSupported, BadParameters,
      UpgradeAccountUnknownFailure, InventoryErrorDeliveringPackage, InventoryErrorFetching, InventorySaveDeckFailed,
      InventoryDeleteDeckFailed, PackagesFailedList, PackagesFailedDelivery, ClientError,
      ClientHttpErrorPreconditionRequired, ClientHttpErrorTooManyRequests, ClientHttpErrorRequestHeaderFieldsTooLarge}},
};

}  // namespace

std::string ErrorLocMappings::GetLocKey(ResultCode resultCode) {
    for (const auto& row : Rows) {
        // UpgradeAccountInvalidPassword, for example, is passed over in four rows and found in the
        // fifth, which gives "Error.Accounts.InvalidLoginOrPassword".
        if (std::ranges::find(row.Codes, resultCode) != row.Codes.end())
            return row.Key;
    }
    // Plain errors of the web need no text either.
    if (resultCode < ClientHttpErrorUnknown || resultCode > ClientHttpErrorFailedDependency)
        Log::Error("Did not find an entry for error " + ToString(resultCode) + " in ErrorLocMappings");
    // Reached only by codes without a row. Those from ClientHttpErrorUnknown to
    // ClientHttpErrorFailedDependency, both included, come here without a log entry.
    return "";
}
