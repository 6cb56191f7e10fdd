/*
 * Opens a font file twice, with FreeType to draw letters and with HarfBuzz to measure and shape
 * them, and asks fontconfig for replacements. Both libraries read the same face, so a glyph number
 * found by one can be drawn by the other. For tries this font, then a shared East Asian one, then
 * one remembered for each character. Draw puts a glyph into the shared atlas once and keeps its
 * place.
 */
#include "engine/ui/text/Font.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb-ot.h>
#include <hb.h>

#include "engine/core/Log.h"
#include "engine/data/Resources.h"
#include "engine/data/TextFormat.h"

namespace engine {

namespace {

// Started on the first call and never shut down, so fonts held in static tables can still close
// their faces at exit.
FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType does not start");
        return made;
    }();
    return library;
}

// The middle of a letter that fills its whole height.
std::optional<float> MiddleOf(hb_font_t* shaper, char32_t character) {
    hb_codepoint_t glyph;
    hb_glyph_extents_t box;
    if (!hb_font_get_nominal_glyph(shaper, character, &glyph)) return {};
    if (!hb_font_get_glyph_extents(shaper, glyph, &box)) return {};
    // HarfBuzz gives the top edge and a negative height, so adding half of it goes down to the
    // middle: a top of 0.7 and a height of -0.7 give 0.35.
    return (float(box.y_bearing) + float(box.height) / 2) / Font::ShapingScale;
}

// ---- the system's fonts ----

std::string_view EastAsianFont(std::string_view language) {
    // Ideographs share code points across languages but differ in shape, so the language picks the
    // font. A plain "zh" and every other language end at the last line.
    if (language.starts_with("ja")) return "Noto Sans CJK JP";
    if (language.starts_with("ko")) return "Noto Sans CJK KR";
    if (language.starts_with("zh-Hant") || language.starts_with("zh-TW")) return "Noto Sans CJK TC";
    return "Noto Sans CJK SC";
}

// The best font that has the character; opened once, since its faces share a large file.
std::shared_ptr<Font> FindSystemFont(std::string_view family, char32_t character) {
    // Keyed by the file and face found, not by what was asked, since many characters lead to the
    // same one. A file that fails to open stays here as null and is not tried again.
    static std::map<std::pair<std::string, int>, std::shared_ptr<Font>> opened;
    std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wish(FcPatternCreate(), FcPatternDestroy);
    std::unique_ptr<FcCharSet, decltype(&FcCharSetDestroy)> characters(FcCharSetCreate(), FcCharSetDestroy);
    FcCharSetAddChar(characters.get(), character);
    FcPatternAddString(wish.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(std::string(family).c_str()));
    FcPatternAddInteger(wish.get(), FC_WEIGHT, FC_WEIGHT_BLACK);
    FcPatternAddBool(wish.get(), FC_COLOR, FcFalse);
    FcPatternAddBool(wish.get(), FC_SCALABLE, FcTrue);
    FcPatternAddCharSet(wish.get(), FC_CHARSET, characters.get());
    FcConfigSubstitute(nullptr, wish.get(), FcMatchPattern);
    FcDefaultSubstitute(wish.get());

    FcResult result;
    std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> match(FcFontMatch(nullptr, wish.get(), &result),
                                                                  FcPatternDestroy);
    // Belongs to the match, so the key below copies it.
    FcChar8* file = nullptr;
    int face = 0;
    if (!match || FcPatternGetString(match.get(), FC_FILE, 0, &file) != FcResultMatch) return nullptr;
    FcPatternGetInteger(match.get(), FC_INDEX, 0, &face);
    std::pair key(std::string(reinterpret_cast<const char*>(file)), face);
    auto [place, added] = opened.try_emplace(key);
    if (added) place->second = Font::Open(key.first, face);
    return place->second;
}

struct Fallbacks {
    std::string Language;
    std::shared_ptr<Font> EastAsian;  // holds most of what is ever missing
    std::unordered_map<char32_t, std::shared_ptr<Font>> Others;
};

Font* Fallback(char32_t character) {
    static Fallbacks fallbacks;
    // A new language also drops the answers for single characters. The fonts themselves live on in
    // FindSystemFont's table, so pointers given out earlier stay valid.
    if (fallbacks.Language != TextLanguage() || !fallbacks.EastAsian)
        fallbacks = {TextLanguage(), FindSystemFont(EastAsianFont(TextLanguage()), U'一'), {}};
    if (fallbacks.EastAsian && fallbacks.EastAsian->GlyphOf(character)) return fallbacks.EastAsian.get();
    auto [place, added] = fallbacks.Others.try_emplace(character);
    if (added) {
        place->second = FindSystemFont("sans-serif", character);
        // Fontconfig gives the closest font, which may still lack the character. The null is kept,
        // so the costly search runs once for each character.
        if (place->second && !place->second->GlyphOf(character)) place->second = nullptr;
    }
    return place->second.get();
}

const bool isFontRegistered = [] {
    Resources::Register(typeid(Font), {"fonts", {".ttf"}, [](const std::string& file, std::string_view) {
                                           return std::static_pointer_cast<Asset>(Font::Open(file));
                                       }});
    return true;
}();

}  // namespace

std::shared_ptr<Font> Font::Open(const std::string& file, int index) {
    std::shared_ptr<Font> font(new Font());
    if (FT_New_Face(Library(), file.c_str(), index, &font->_face)) {
        Log::Error("{} is no font", file);
        return nullptr;
    }
    // A width of 0 means the same as the height. The size must be the one by which the atlas
    // divides, or letters would come out too large or too small.
    FT_Set_Pixel_Sizes(font->_face, 0, GlyphAtlas::LetterPixels);

    hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
    hb_face_t* face = hb_face_create(blob, unsigned(index));
    font->_shaper = hb_font_create(face);
    hb_font_set_scale(font->_shaper, int(ShapingScale), int(ShapingScale));
    // The font holds on to the face and the face to the blob, so this gives up only our own
    // shares.
    hb_face_destroy(face);
    hb_blob_destroy(blob);

    // The ideograph goes first, so a font with both is measured by it. With neither, the middle
    // stays at its default.
    for (char32_t tall : {U'国', U'H'})
        if (auto middle = MiddleOf(font->_shaper, tall)) {
            font->_middle = *middle;
            break;
        }
    return font;
}

Font::~Font() {
    // A font that failed to open arrives with both pointers still null, which HarfBuzz accepts
    // here.
    hb_font_destroy(_shaper);
    if (_face) FT_Done_Face(_face);
}

std::shared_ptr<Font> Font::Default() {
    if (auto font = Resources::Load<Font>("Nunito-800")) return font;
    if (auto font = FindSystemFont("sans-serif", U'A')) return font;
    throw std::runtime_error("this system has no fonts");
}

uint32_t Font::GlyphOf(char32_t character) const {
    hb_codepoint_t glyph;
    return hb_font_get_nominal_glyph(_shaper, character, &glyph) ? glyph : 0;
}

float Font::Advance(char32_t character) const {
    // For a missing character this is the width of glyph 0, the font's placeholder, which is also
    // what gets drawn when no fallback is found.
    return float(hb_font_get_glyph_h_advance(_shaper, GlyphOf(character))) / ShapingScale;
}

Font& Font::For(char32_t character) {
    if (GlyphOf(character)) return *this;
    Font* other = Fallback(character);
    return other ? *other : *this;
}

const GlyphAtlas::Picture& Font::Draw(uint32_t glyph) {
    // The empty picture is stored before drawing, so a glyph that fails is not tried again and
    // keeps page -1. FreeType returns 0 on success.
    auto [place, added] = _pictures.try_emplace(glyph);
    if (added && !FT_Load_Glyph(_face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) {
        // The face has one slot, which the next load overwrites, so its pixels must be used up
        // here.
        const FT_GlyphSlot slot = _face->glyph;
        const FT_Bitmap& bitmap = slot->bitmap;
        // The atlas reads one byte of coverage per pixel; other bitmap kinds are laid out
        // differently.
        if (bitmap.pixel_mode == FT_PIXEL_MODE_GRAY)
            place->second = GlyphAtlas::Add(int(bitmap.width), int(bitmap.rows), bitmap.pitch, bitmap.buffer,
                                            slot->bitmap_left, slot->bitmap_top);
    }
    return place->second;
}

}  // namespace engine
