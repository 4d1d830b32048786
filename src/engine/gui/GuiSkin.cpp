/*
 * Loads skins from YAML and hands out their styles by name. For a skin other than the default, the
 * loader reads the shipped default into a map and then the file into the same map, so the file's
 * entries land on styles that are already filled.
 */
#include "engine/gui/GuiSkin.h"

#include "base/ClassWide.h"
#include "base/ContentReader.h"
#include "engine/content/AssetCache.h"
#include "engine/content/AssetLoader.h"
#include "engine/content/ContentSource.h"

DESCRIBE(GuiStyle) {
    PROPERTIES(Font, FontSize);
    FIELD_AS("bold", IsBold);
    PROPERTIES(Alignment, TextColour, Background, Border, Highlighted, Pressed, Padding);
}

DESCRIBE(GuiSkin) {}

static constexpr const char *Folder = "skins", *Extension = ".yaml", *DefaultName = "Default";

static void ReadStyles(const std::string& text, const std::string& file, GuiSkin::Styles& styles,
                       std::vector<std::string>& errors) {
    auto content = ContentNode::Parse(text, file, errors);
    if (!content)
        return;
    // A key that is not in the map yet starts from the defaults of GuiStyle.
    for (const ContentNode& style : content->Entries)
        ContentReader(errors).Read(style, styles[style.Key], style.Key);
}

static const AssetLoader loadsSkins(GuiSkin::StaticClass, Folder, {Extension}, [](AssetFile& file) {
    GuiSkin::Styles styles;
    if (file.Path != DefaultName) {
        // Mistakes in the default skin are told when that is loaded itself.
        std::vector<std::string> known;
        if (auto text = ContentSource::Shipped()->Read({Folder, DefaultName, Extension}))
            ReadStyles(*text, DefaultName, styles, known);
    }
    ReadStyles(file.Read(), file.Name, styles, file.Errors);
    return [styles](const NeededAssets&) { return Make<GuiSkin>(styles); };
});

// An unknown name is added with GuiStyle's defaults. References handed out earlier stay valid, as
// a map does not move its entries.
GuiStyle& GuiSkin::Style(std::string_view name) {
    auto found = _styles.find(name);
    return found != _styles.end() ? found->second : _styles[std::string(name)];
}

const Asset<GuiSkin>& GuiSkin::Default() {
    static ClassWide<Asset<GuiSkin>> skin;
    if (!*skin)
        *skin = AssetCache::Load<GuiSkin>(DefaultName);
    // When loading gives nothing, an empty skin stands in, so callers need not check for one.
    if (!*skin)
        *skin = Make<GuiSkin>();
    return *skin;
}
