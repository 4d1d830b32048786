#pragma once

#include <string>

#include "localserver/LocalBackend.h"

// What tests do to the local backend from outside the client.
namespace BackendCalls {

// A full account that has agreed to all documents. Answers its id.
std::string AddPlayer(LocalServer::LocalBackend& backend, const std::string& name);
// From the device of the player with this id.
JsonValue As(LocalServer::LocalBackend& backend, const std::string& ouid, EndpointType service,
             const std::string& action, const JsonValue& body);
JsonValue AsOperator(LocalServer::LocalBackend& backend, const std::string& call, const JsonValue& body);
void MakeTester(LocalServer::LocalBackend& backend, const std::string& ouid = {});
// One call gets this reply, such as an error; then the backend answers as ever.
void AnswerOnce(HttpHandlers& handlers, const std::string& path, ServerReply reply);
// The backend does what one call asks for, but its answer never arrives. The caller notices after so many seconds.
void LoseAnswerOnce(HttpHandlers& handlers, const std::string& path, double seconds = 0);

}  // namespace BackendCalls
