/*
 * Downloads a film with IsResumed from a server that breaks connections at chosen places, and
 * checks that the file ends up whole. The handler notes the range header of each connection in
 * ranges and takes its breaking point from breaks. Get clears ranges before each call, and Begin
 * leaves the first part of a download behind for the next call.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/net/HttpRequest.h"
#include "engine/net/server/HttpServer.h"
#include "tests/engine/net/RawServer.h"
#include "tests/support/engine/TestClient.h"

namespace {

// A server whose connections break.
class ResumedDownloadTest : public testing::Test {
protected:
    // The film is a row of numbers, 488'890 bytes long. Unlike one repeated letter, it shows when
    // parts are joined at the wrong place.
    ResumedDownloadTest() {
        for (int i = 0; i < 100'000; i++)
            film += std::to_string(i);
        Files::Write(served, film);
        server.Handlers.Add("GET", "/film", [this](const ServerRequest& request) {
            // The range is stored first, so the size minus one is the index of this connection.
            // Connections beyond the list do not break.
            ranges.push_back(request.Header("range"));
            size_t connection = ranges.size() - 1;
            return ServerReply{.File = served,
                               .BreaksOffAfter = connection < breaks.size() ? breaks[connection] : SIZE_MAX};
        });
        server.Start();
    }

    Ptr<HttpRequest> Get(const std::string& url) {
        // Starts the count of connections anew, so that the first of each call uses breaks[0].
        ranges.clear();
        auto request = HttpRequest::Send({.Url = url, .File = file, .IsResumed = true});
        EXPECT_TRUE(client.RunUntil([&] { return request->IsDone(); }));
        return request;
    }
    Ptr<HttpRequest> Get() { return Get(server.Url() + "/film"); }
    // Downloads the first 200'000 bytes.
    void Begin() {
        Files::Delete(file);
        // The second connection brings nothing, so the call gives up instead of finishing by
        // itself. The part is kept, but not under the name of the file.
        breaks = {200'000, 0};
        EXPECT_FALSE(Get()->IsSuccess());
        EXPECT_FALSE(Files::Exists(file));
        breaks.clear();
    }

    TestClient client;
    const std::string served = Files::Join(Files::PersistentFolder(), "served.mp4");
    const std::string file = Files::Join(Files::PersistentFolder(), "film.mp4");
    std::string film;
    std::vector<std::string> ranges;
    // Of one connection after another.
    std::vector<size_t> breaks;
    // Comes last and is thus destroyed first, as its handler uses the members above.
    HttpServer server;
};

TEST_F(ResumedDownloadTest, GoesOnWhereTheConnectionBroke) {
    // Two breaks need three connections: from 0, from 200'000 and from 400'000, the last bringing
    // the remaining 88'890 bytes.
    breaks = {200'000, 200'000};
    auto request = Get();
    EXPECT_TRUE(request->IsSuccess()) << request->Error();
    EXPECT_EQ(request->BytesReceived(), std::ssize(film));
    EXPECT_EQ(Files::Read(file), film);
    EXPECT_EQ(ranges, (std::vector<std::string>{"", "bytes=200000-", "bytes=400000-"}));
}

TEST_F(ResumedDownloadTest, TheNextCallGoesOnUnlessTheFileHasChanged) {
    Begin();
    EXPECT_TRUE(Get()->IsSuccess());
    EXPECT_EQ(ranges, std::vector<std::string>{"bytes=200000-"});
    EXPECT_EQ(Files::Read(file), film);

    Begin();
    // The rest of the new film would not fit the stored part, so that part has to be dropped.
    film = "a shorter one";
    Files::Write(served, film);
    EXPECT_TRUE(Get()->IsSuccess());
    EXPECT_EQ(Files::Read(file), film);
}

TEST_F(ResumedDownloadTest, ServersWithoutVersionsOrPartsAreAskedForTheWholeFile) {
    // Its half has no version, so nothing tells whether the rest would fit.
    RawServer half("HTTP/1.1 200 OK\r\ncontent-length: 10\r\n\r\nhalf");
    EXPECT_FALSE(Get(half.Url())->IsSuccess());
    // Writes to the same file as the call before, yet must ask without a range.
    EXPECT_TRUE(Get()->IsSuccess());
    EXPECT_EQ(ranges, std::vector<std::string>{""});

    Begin();
    // Knows no parts.
    RawServer whole("HTTP/1.1 200 OK\r\ncontent-length: 4\r\n\r\nfilm");
    // The answer is a 200 with everything, so it replaces the part and is not appended to it.
    EXPECT_TRUE(Get(whole.Url())->IsSuccess());
    EXPECT_EQ(Files::Read(file), "film");

    Begin();
    // Sends another part than it was asked for.
    RawServer other("HTTP/1.1 206 Partial Content\r\ncontent-range: bytes 7-9/10\r\ncontent-length: 3\r\n\r\nxyz");
    // Bytes 7 to 9 are not what was missing from 200'000 on. The call fails, and the wrong bytes
    // must not spoil the next one.
    EXPECT_FALSE(Get(other.Url())->IsSuccess());
    EXPECT_TRUE(Get()->IsSuccess());
    EXPECT_EQ(Files::Read(file), film);
}

TEST_F(ResumedDownloadTest, EndsWhenNoConnectionGetsFartherThanTheLast) {
    int connections = 0;
    server.Handlers.Add("GET", "/stuck", [&](const ServerRequest&) {
        connections++;
        // Each connection breaks after 3 of 9 bytes. The etag gives a version to resume by, but
        // the second gets no farther than the first, so the call ends there and does not try for
        // ever.
        return ServerReply{.Body = "the whole", .Headers = {{"etag", "\"1\""}}, .BreaksOffAfter = 3};
    });
    EXPECT_FALSE(Get(server.Url() + "/stuck")->IsSuccess());
    EXPECT_EQ(connections, 2);
}

}  // namespace
