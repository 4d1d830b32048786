/*
 * Fills a ServiceHandlers table with the plain handlers, taking the address of each and running
 * none of them.
 */
#include "services/core/dialogs/PlainDialogs.h"

#include "services/core/dialogs/DefaultDisconnectHandler.h"
#include "services/core/dialogs/DefaultErrorHandler.h"
#include "services/core/dialogs/DefaultLoginHandler.h"
#include "services/core/dialogs/DefaultProgressHandler.h"
#include "services/core/dialogs/DefaultServiceUnavailableHandler.h"
#include "services/core/dialogs/DefaultUserChoiceHandler.h"

ServiceHandlers PlainDialogs() {
    // The entries have to stand in the order in which ServiceHandlers declares them, as C++
    // demands of designated initializers. The three kinds of choice have separate handlers, but
    // all belong to DefaultUserChoiceHandler.
    return {.Error = &DefaultErrorHandler::ErrorHandler,
            .Progress = &DefaultProgressHandler::ProgressHandler,
            .UserChoice = &DefaultUserChoiceHandler::UserChoiceHandler,
            .LegalChoice = &DefaultUserChoiceHandler::LegalChoiceHandler,
            .ProfileChoice = &DefaultUserChoiceHandler::ProfileChoiceHandler,
            .Login = &DefaultLoginHandler::LoginHandler,
            .ServiceUnavailable = &DefaultServiceUnavailableHandler::ServiceUnavailableHandler,
            .Disconnect = &DefaultDisconnectHandler::DisconnectHandler};
}
