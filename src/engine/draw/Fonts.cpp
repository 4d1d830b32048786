#include "engine/draw/Fonts.h"

#include <string>
#include <vector>

#include <fontconfig/fontconfig.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-fontmap.h>

#include "base/Files.h"
#include "base/Log.h"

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

std::vector<std::string> FindFonts() {
    auto files = Files::List(Files::Join(Files::ContentFolder(), "fonts"), "*.ttf");
    return files.empty() ? Files::List(Files::Join(shippedContent, "fonts"), "*.ttf") : files;
}

FcConfig* MakeConfig(const std::vector<std::string>& files) {
    FcConfig* config = FcConfigCreate();
    FcConfigParseAndLoadFromMemory(config, reinterpret_cast<const FcChar8*>(Rules), FcTrue);
    for (const std::string& file : files)
        FcConfigAppFontAddFile(config, reinterpret_cast<const FcChar8*>(file.c_str()));
    return config;
}

void UseOwnFonts(PangoFontMap* fonts) {
    auto files = FindFonts();
    if (files.empty()) {
        Log::Error("There are no fonts in " + Files::ContentFolder() + "; those of the system are used.");
        return;
    }
    FcConfig* config = MakeConfig(files);
    pango_fc_font_map_set_config(PANGO_FC_FONT_MAP(fonts), config);
    FcConfigDestroy(config);
}

PangoContext* MakeContext() {
    PangoFontMap* fonts = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    UseOwnFonts(fonts);
    PangoContext* context = pango_font_map_create_context(fonts);
    g_object_unref(fonts);
    pango_context_set_language(context, pango_language_from_string("en"));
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
    static PangoContext* context = MakeContext();
    return context;
}
