/*
 * Looks up a header's value; of several with the same name, the first counts.
 */
#include "engine/net/HttpMessage.h"

#include "base/Text.h"

std::string FindHeader(const std::vector<HttpHeader>& headers, std::string_view name) {
    for (const HttpHeader& header : headers) {
        if (Text::EqualIgnoringCase(header.Name, name))
            return header.Value;
    }
    return {};
}
