#pragma once

#include <atomic>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

using SSL_CTX = struct ssl_ctx_st;

// Encrypts what an HttpServer says, with a new certificate of its own for "localhost".
class SecureServer {
public:
    explicit SecureServer(int plainPort);
    ~SecureServer();

    int Port() const { return _port; }
    // The certificate, for those who shall trust it.
    const std::string& CertificateFile() const { return _certificateFile; }

private:
    void MakeCertificate();
    void Accept();
    void Carry(int client);

    const int _plainPort;
    SSL_CTX* _security;
    std::string _certificateFile;
    int _listener;
    int _port = 0;
    std::mutex _mutex;
    std::vector<int> _clients;
    std::vector<std::thread> _carriers;
    std::thread _thread;
};
