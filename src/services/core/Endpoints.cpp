/*
 * Turns the flat texts of the configuration document into the URLs that `Get` looks up, all of
 * them or none.
 */
#include "services/core/Endpoints.h"

#include "base/Text.h"

std::optional<Endpoints> Endpoints::Make(const std::map<std::string, std::string>& document,
                                         const std::string& rootUrl) {
    Endpoints endpoints;
    for (const EnumInfo::Member& type : DescribeEnum(EndpointType()).Members()) {
        auto entry = document.find(std::string(type.Name));
        if (entry == document.end())
            return std::nullopt;
        endpoints._urls[static_cast<EndpointType>(type.Value)] = Text::Replace(entry->second, "{0}", rootUrl);
    }
    auto repeatedCalls = document.find("RepeatedCalls");
    endpoints._knowRepeatedCalls = repeatedCalls != document.end() && repeatedCalls->second == "Known";
    return endpoints;
}

std::string Endpoints::RootUrlOf(const std::string& configUrl) {
    const bool isWebAddress = configUrl.starts_with("http://") || configUrl.starts_with("https://");
    const size_t lastColon = configUrl.rfind(':');
    return isWebAddress && lastColon > configUrl.find("://") ? configUrl.substr(0, lastColon) : "";
}
