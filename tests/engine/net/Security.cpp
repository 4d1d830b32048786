/*
 * Sends an HTTP request and opens a socket connection through the same TLS port, and expects both
 * to succeed or both to fail.
 */
#include <cstdlib>

#include <gtest/gtest.h>

#include "engine/net/HttpRequest.h"
#include "engine/net/SocketIoClient.h"
#include "engine/net/server/SocketIoServer.h"
#include "tests/engine/net/SecureServer.h"
#include "tests/support/engine/TestClient.h"

namespace {

// Only a server with a trusted certificate for its own name gets an answer.
TEST(Security, CertificatesAreChecked) {
    struct {
        bool IsTrusted;
        const char* Host;
        bool IsReached;
    } cases[] = {{false, "localhost", false}, {true, "127.0.0.1", false}, {true, "localhost", true}};
    for (auto& [isTrusted, host, isReached] : cases) {
        TestClient client;
        HttpServer plain;
        plain.Handlers.Add("GET", "/", [](const ServerRequest&) { return ServerReply{.Body = "secret"}; });
        SocketIoServer pushes(plain);
        plain.Start();
        SecureServer server(plain.Port());
        // OpenSSL reads its default trusted certificates from the file named here, so it must be
        // set before the connections begin. The system's own bundle can't contain a certificate
        // made a moment ago.
        setenv("SSL_CERT_FILE", isTrusted ? server.CertificateFile().c_str() : "/etc/ssl/certs/ca-certificates.crt", 1);
        std::string url = std::string("https://") + host + ":" + std::to_string(server.Port());

        auto request = HttpRequest::Send({.Url = url});
        int errors = 0;
        auto socket = SocketIoClient::Open(url);
        socket->OnError.Add([&](const std::string&) { errors++; });
        // A refused socket never becomes connected, so an error ends the wait as well.
        EXPECT_TRUE(client.RunUntil([&] { return request->IsDone() && (errors > 0 || socket->IsConnected()); }));
        // The body stays empty on a refusal, so "secret" shows that the reply came through.
        EXPECT_EQ(request->Body(), isReached ? "secret" : "") << host << " " << request->Error();
        EXPECT_EQ(socket->IsConnected(), isReached) << host;
        socket->Close();
    }
}

}  // namespace
