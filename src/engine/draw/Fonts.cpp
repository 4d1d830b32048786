/*
 * Builds two Pango contexts, each at its first use and then kept: one for the fonts of the
 * content, one that adds them to the system's. For both, a Fontconfig configuration is handed to a
 * font map, from which a context without hinting is made. HasShippedLetters checks a text against
 * the letters of the first, by which a caller can choose between the two.
 */
#include "engine/draw/Fonts.h"

#include <algorithm>
#include <string>
#include <vector>

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"

namespace {

// Slants and thickens fonts that have no italic or bold of their own.
constexpr const char* Rules = R"(<?xml version="1.0"?>
<!DOCTYPE fontconfig SYSTEM "fonts.dtd">
<fontconfig>
  <match target="font">
    <test name="slant"><const>roman</const></test>
    <test target="pattern" name="slant" compare="not_eq"><const>roman</const></test>
    <edit name="matrix" mode="assign">
      <times><name>matrix</name><matrix><double>1</double><double>0.2</double><double>0</double><double>1</double></matrix></times>
    </edit>
  </match>
  <match target="font">
    <test name="weight" compare="less_eq"><const>medium</const></test>
    <test target="pattern" name="weight" compare="more_eq"><const>bold</const></test>
    <edit name="embolden" mode="assign"><bool>true</bool></edit>
  </match>
</fontconfig>
)";

// Tests put folders of their own in place of the content that ships, without fonts.
const std::string shippedContent = Files::ContentFolder();

// The present content folder goes first; the one noted at program start only serves when no font
// is found there.
std::vector<std::string> FindFonts() {
    auto files = Files::List(Files::Join(Files::ContentFolder(), "fonts"), "*.ttf");
    return files.empty() ? Files::List(Files::Join(shippedContent, "fonts"), "*.ttf") : files;
}

// The files join the application's set of fonts, apart from the system's; FindShippedLetters
// relies on this.
FcConfig* AddFonts(FcConfig* config, const std::vector<std::string>& files) {
    FcConfigParseAndLoadFromMemory(config, reinterpret_cast<const FcChar8*>(Rules), FcTrue);
    for (const std::string& file : files)
        FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(file.c_str()));
    return config;
}

FcConfig* MakeOwnConfig() {
    auto files = FindFonts();
    if (!files.empty())
        return AddFonts(FcConfigCreate(), files);
    Log::Error("There are no fonts in " + Files::ContentFolder() + "; those of the system are used.");
    return FcInitLoadConfigAndFonts();
}

FcCharSet* FindShippedLetters() {
    FcConfig* config = pango_fc_font_map_get_config(PANGO_FC_FONT_MAP(pango_context_get_font_map(FontContext())));
    FcCharSet* letters = FcCharSetCreate();
    const FcFontSet* fonts = FcConfigGetFonts(config, FcSetApplication);
    // Where no file was added there may be no set at all. The letters then stay empty, and every
    // text with a visible character counts as needing other fonts.
    for (int i = 0; fonts && i < fonts->nfont; ++i) {
        FcCharSet* some = nullptr;
        // `some` still belongs to the pattern and must not be destroyed here.
        if (FcPatternGetCharSet(fonts->fonts[i], FC_CHARSET, 0, &some) == FcResultMatch)
            FcCharSetMerge(letters, some, nullptr);
    }
    return letters;
}

PangoContext* MakeContext(FcConfig* config) {
    PangoFontMap* fonts = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(fonts), config);
    // The font map holds a reference of its own, as the context does to the font map below, so
    // both can be let go here.
    FcConfigDestroy(config);
    PangoContext* context = pango_font_map_create_context(fonts);
    g_object_unref(fonts);
    // Pango chooses fonts and line breaks by language, so the locale of the machine must not
    // decide it.
    pango_context_set_language(context, pango_language_from_string("en"));
    // Rounding to whole pixels would make the widths of glyphs grow unevenly with the size, even
    // without hinting.
    pango_context_set_round_glyph_positions(context, FALSE);
    cairo_font_options_t* options = cairo_font_options_create();
    cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_NONE);
    cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_OFF);
    cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
    pango_cairo_context_set_font_options(context, options);
    cairo_font_options_destroy(options);
    return context;
}

}  // namespace

PangoContext* FontContext() {
    static PangoContext* context = MakeContext(MakeOwnConfig());
    return context;
}

bool HasShippedLetters(std::string_view text) {
    static const FcCharSet* letters = FindShippedLetters();
    // Stands for a picture within the text.
    constexpr char32_t Picture = U'\uFFFC';
    return std::ranges::all_of(Text::ToCharacters(text), [](char32_t character) {
        // Control characters such as line breaks need no glyph, so "Hi\n" only asks for H and i.
        // An empty text passes.
        return character < U' ' || character == Picture || FcCharSetHasChar(letters, character);
    });
}

PangoContext* WiderFontContext() {
    static PangoContext* context = MakeContext(AddFonts(FcInitLoadConfigAndFonts(), FindFonts()));
    return context;
}
