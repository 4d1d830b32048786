#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct HttpHeader {
    std::string Name;
    std::string Value;
};

// Names are told apart without regard to case. Empty when there is none.
std::string FindHeader(const std::vector<HttpHeader>& headers, std::string_view name);

// What is asked of a server.
struct HttpCall {
    std::string Url;
    std::string Method = "GET";
    // Sent in this order. After a redirect to another host they stay behind, because they may hold a token.
    std::vector<HttpHeader> Headers = {};
    std::string Body = {};

    // For the whole request, in seconds; 0: as long as bytes keep coming.
    double Timeout = 60;
    // Without an answer the call leaves again, up to four times, as long as its time lasts. For what may arrive twice.
    bool IsRepeated = false;
    // What the call sets, such as "deck 7". Calls that set the same thing leave one after another, so that the last one
    // holds. One that still waits gives its place to the next with the same address, and ends with the answer to that.
    std::string Sets = {};
    // The body goes to this file, which appears once it is complete, instead of into memory.
    std::string File = {};
    // When the connection breaks, the call goes on by itself as long as bytes keep coming. What arrived before it
    // failed, or before this program ended, is not fetched again by the next call for the file.
    bool IsResumed = false;
    // A longer body is given up. 0: 64 MB, or 4 GB into a file.
    int64_t MostBytes = 0;
};

// What came back. Without an answer the status is 0 and the error tells why.
struct HttpAnswer {
    int Status = 0;
    std::vector<HttpHeader> Headers = {};
    std::string Body = {};
    std::string Error = {};
};
