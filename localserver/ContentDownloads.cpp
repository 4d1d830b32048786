/*
 * Answers GET calls below "/content/" with files from the bundles folder, each held back by the
 * given delay.
 */
#include "localserver/ContentDownloads.h"

#include "base/Files.h"

namespace LocalServer {

static constexpr std::string_view Below = "/content/";

void ServeContent(HttpHandlers& handlers, double secondsPerFile) {
    handlers.Add("GET", std::string(Below) + "*", [secondsPerFile](const ServerRequest& request) {
        std::string file = request.Path.substr(Below.size());
        // The rest of the path comes from the client, so one that leads out of the folder gets
        // 404.
        if (!Files::IsPathInside(file))
            return ServerReply{.Status = 404};
        return ServerReply{.ContentType = "application/octet-stream",
                           .File = Files::Join(Files::ContentFolder(), "bundles/" + file),
                           .Delay = secondsPerFile};
    });
}

}  // namespace LocalServer
