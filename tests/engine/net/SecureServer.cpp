/*
 * Puts a TLS end in front of a plain TCP port. The constructor makes a self-signed certificate,
 * listens and starts a thread that accepts; an accepted client gets a thread of its own, which
 * decrypts what goes to the plain port and encrypts what comes back. The destructor wakes these
 * threads through their sockets and then joins them.
 */
#include "tests/engine/net/SecureServer.h"

#include <csignal>
#include <cstdio>

#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/Files.h"
#include "tests/support/engine/Loopback.h"

SecureServer::SecureServer(int plainPort) : _plainPort(plainPort), _security(SSL_CTX_new(TLS_server_method())) {
    MakeCertificate();
    _listener = Loopback::Listen(_port);
    _thread = std::thread([this] { Accept(); });
}

// The order matters: shutting down the listener wakes the blocked accept, and once that thread is
// joined, no further client or carrier can be added. So _carriers can be walked without the lock.
SecureServer::~SecureServer() {
    shutdown(_listener, SHUT_RDWR);
    _thread.join();
    {
        std::lock_guard lock(_mutex);
        for (int client : _clients)
            shutdown(client, SHUT_RDWR);
    }
    for (std::thread& carrier : _carriers)
        carrier.join();
    close(_listener);
    SSL_CTX_free(_security);
}

void SecureServer::MakeCertificate() {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // Versions count from zero, so 2 means X.509 v3, which extensions need.
    X509_set_version(certificate, 2);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* owner = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(owner, "O", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("Test"), -1, -1, 0);
    // Issuer and subject are the same, so whoever trusts this one file can verify it.
    X509_set_issuer_name(certificate, owner);
    X509_EXTENSION* host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost");
    X509_add_ext(certificate, host, -1);
    X509_EXTENSION_free(host);
    X509_sign(certificate, key, EVP_sha256());

    _certificateFile = Files::Join(Files::CacheFolder(), "certificate.pem");
    FILE* file = std::fopen(_certificateFile.c_str(), "w");
    PEM_write_X509(file, certificate);
    std::fclose(file);
    SSL_CTX_use_certificate(_security, certificate);
    SSL_CTX_use_PrivateKey(_security, key);
    X509_free(certificate);
    EVP_PKEY_free(key);
}

void SecureServer::Accept() {
    for (int client; (client = accept(_listener, nullptr, nullptr)) >= 0;) {
        std::lock_guard lock(_mutex);
        _clients.push_back(client);
        _carriers.emplace_back([this, client] { Carry(client); });
    }
}

void SecureServer::Carry(int client) {
    sigset_t brokenPipe;
    sigemptyset(&brokenPipe);
    sigaddset(&brokenPipe, SIGPIPE);
    // SSL_accept and SSL_write write to the socket without MSG_NOSIGNAL, so a client that has gone
    // would otherwise end the whole process.
    pthread_sigmask(SIG_BLOCK, &brokenPipe, nullptr);

    int server = Loopback::Connect(_plainPort);
    SSL* stream = SSL_new(_security);
    SSL_set_fd(stream, client);
    bool isOpen = SSL_accept(stream) == 1;
    pollfd ends[] = {{client, POLLIN, 0}, {server, POLLIN, 0}};
    // Larger than the 16384 bytes a TLS record can carry, so one SSL_read takes a record whole and
    // leaves no decrypted rest that poll wouldn't notice.
    char bytes[20'000];
    while (isOpen && poll(ends, 2, -1) > 0) {
        if (ends[0].revents) {
            int count = SSL_read(stream, bytes, sizeof bytes);
            isOpen = count > 0 && send(server, bytes, static_cast<size_t>(count), MSG_NOSIGNAL) > 0;
        } else {
            ssize_t count = recv(server, bytes, sizeof bytes, 0);
            isOpen = count > 0 && SSL_write(stream, bytes, static_cast<int>(count)) > 0;
        }
    }
    SSL_free(stream);
    close(server);
    shutdown(client, SHUT_RDWR);
}
