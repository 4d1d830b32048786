#include "localserver/Texts.h"

#include <map>

#include "base/Files.h"
#include "base/JsonValue.h"
#include "services/core/LocalizedLanguage.h"

namespace LocalServer {

static JsonValue Load(const std::string& language) {
    for (const EnumInfo::Member& member : DescribeEnum(LocalizedLanguage()).Members()) {
        if (!member.Name.starts_with(language))
            continue;
        std::string path = "AppBase/Localization/Text/" + std::string(member.Name) + "/data.json";
        if (auto text = Files::Read(Files::Join(Files::ContentFolder(), path)))
            return JsonValue::Parse(*text);
    }
    return {};
}

std::string Texts::Get(const std::string& language, const std::string& key) {
    static std::map<std::string, JsonValue> tables;
    for (const std::string& candidate : {language, std::string("en")}) {
        auto table = tables.find(candidate);
        if (table == tables.end())
            table = tables.emplace(candidate, Load(candidate)).first;
        if (table->second.Has(key))
            return table->second[key].AsText();
    }
    return key;
}

}  // namespace LocalServer
