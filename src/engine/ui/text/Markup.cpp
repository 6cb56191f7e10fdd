/*
 * Splits a text into the characters shown and the spans that style them. Parse hands what stands
 * between angle brackets to a TagReader, which either takes it and starts a span at the current
 * end of the characters, or refuses it, so that it is copied as text. Sizes, colours and links
 * each have a stack of earlier states, so different kinds may close in any order. EscapeMarkup
 * puts an invisible character behind opening brackets, which makes the reader refuse them.
 */
#include "engine/ui/text/Markup.h"

#include <charconv>

#include "engine/data/TextFormat.h"

namespace engine {

namespace {

// Invisible, and never part of a tag.
constexpr std::string_view WordJoinerUtf8 = "\u2060";

// Tags count in any letter case, since whole sentences are put into capitals: Turkish ones too.
std::string Folded(std::u16string_view name) {
    std::string folded;
    for (char16_t c : name) {
        if (c == u'İ' || c == u'ı') c = u'i';
        // The empty result matches no tag name and parses as no value, so the tag is refused and
        // stays visible.
        if (c >= 0x80) return {};
        folded += char(c >= 'A' && c <= 'Z' ? c + 32 : c);
    }
    return folded;
}

std::optional<float> ParseSize(std::string_view text, std::string_view unit) {
    if (!text.ends_with(unit)) return {};
    text.remove_suffix(unit.size());
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // All of the text must be a number, so "12px" fails. The range is tested this way round
    // because from_chars also reads "nan", for which every comparison is false.
    if (error != std::errc() || end != text.data() + text.size() || !(value >= 0 && value < 10000)) return {};
    return value;
}

std::optional<Color> ParseColor(std::string_view text) {
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Six digits get a lowest byte of 255: #ff8000 becomes 0xff8000ff. Eight digits are taken as
    // they are.
    return Color::FromHex(text.size() == 7 ? value << 8 | 255 : value);
}

// Reads the tags of one text, one after the other.
class TagReader {
public:
    explicit TagReader(MarkedText& text) : _text(text) {}

    // False when this is no tag of ours: it stays visible.
    bool Read(std::u16string_view tag) {
        size_t equals = tag.find(u'=');
        std::string name = Folded(tag.substr(0, equals));
        std::u16string_view value = equals == tag.npos ? std::u16string_view() : tag.substr(equals + 1);
        // The length test keeps a lone quotation mark from counting as both the opening and the
        // closing one.
        if (value.size() > 1 && value.front() == u'"' && value.back() == u'"')
            value = value.substr(1, value.size() - 2);
        // Without a value only closing tags are known, so a bare "size" in brackets stays visible.
        if (equals == tag.npos) return Close(name);
        // Comes before the folding, since a link's id keeps its letter case and may hold any
        // character.
        if (name == "link") return OpenLink(value);
        std::string argument = Folded(value);
        if (name == "size") return OpenSize(argument);
        if (name == "color") return OpenColor(argument);
        if (name == "sprite") return AddPicture(argument);
        return false;
    }

private:
    bool OpenSize(std::string_view value) {
        TextSpan next = _now;
        // Size wins over Share when above 0, so a percentage must clear what an outer tag set. It
        // counts from the label's own size: 150% inside 200% gives 1.5, not 3.
        if (auto percent = ParseSize(value, "%"))
            next.Share = *percent / 100, next.Size = 0;
        else if (auto points = ParseSize(value, "pt"))
            next.Size = *points;
        else if (auto units = ParseSize(value, ""))
            next.Size = *units;
        else
            return false;
        // Pushed only once the value is known to be good, or a refused tag would leave a state
        // that the next closing tag takes by mistake.
        _sizes.push_back(_now);
        Continue(next);
        return true;
    }
    bool OpenColor(std::string_view value) {
        std::optional<Color> color = ParseColor(value);
        if (!color) return false;
        _colors.push_back(_now);
        TextSpan next = _now;
        next.IsColored = true, next.Color = *color;
        Continue(next);
        return true;
    }
    bool OpenLink(std::u16string_view id) {
        _links.push_back(_now);
        TextSpan next = _now;
        next.Link = int(_text.Links.size());
        _text.Links.push_back(ToUtf8(id));
        Continue(next);
        return true;
    }
    bool AddPicture(std::string_view value) {
        int index = -1;
        auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), index);
        if (error != std::errc() || end != value.data() + value.size()) return false;
        if (index < 0 || index >= MarkedText::PictureCount) return false;
        // The picture's span covers just its one placeholder character; then the former state goes
        // on.
        TextSpan after = _now, picture = _now;
        picture.Picture = index;
        Continue(picture);
        _text.Characters += MarkedText::PictureCharacter;
        Continue(after);
        return true;
    }

    // Back to what was before the opening tag. One too many does nothing.
    bool Close(std::string_view name) {
        // Starts from the present state and takes back a single property: when size and then
        // colour were opened, closing size first leaves the colour on.
        TextSpan next = _now;
        if (name == "/size") {
            if (_sizes.empty()) return true;
            next.Share = _sizes.back().Share, next.Size = _sizes.back().Size;
            _sizes.pop_back();
        } else if (name == "/color") {
            if (_colors.empty()) return true;
            next.IsColored = _colors.back().IsColored, next.Color = _colors.back().Color;
            _colors.pop_back();
        } else if (name == "/link") {
            if (_links.empty()) return true;
            next.Link = _links.back().Link;
            _links.pop_back();
        } else {
            return false;
        }
        Continue(next);
        return true;
    }

    void Continue(TextSpan next) {
        next.Start = _text.Characters.size();
        _now = next;
        // Tags in a row start at the same character, so the later state replaces the earlier: size
        // and colour opened at character 5 make one span with both. Starts thus keep rising. Parse
        // has put in the first span before any tag is read.
        if (_text.Spans.back().Start == next.Start)
            _text.Spans.back() = next;
        else
            _text.Spans.push_back(next);
    }

    MarkedText& _text;
    TextSpan _now;
    // Whole states are stored, but Close reads only the property that the stack is for.
    std::vector<TextSpan> _sizes, _colors, _links;
};

}  // namespace

void MarkedText::Parse(std::string_view text, bool markup) {
    Spans.assign(1, {});
    Links.clear();
    Characters = ToUtf16(text);
    if (!markup || Characters.find(u'<') == std::u16string::npos) return;

    std::u16string raw = std::move(Characters);
    Characters.clear();
    TagReader reader(*this);
    for (size_t i = 0; i < raw.size(); ++i) {
        if (raw[i] == u'<') {
            // Stops at either bracket: if another opening one comes first, this one is plain text
            // and the other gets its own try.
            size_t end = raw.find_first_of(u"<>", i + 1);
            if (end != std::u16string::npos && raw[end] == u'>' &&
                reader.Read(std::u16string_view(raw).substr(i + 1, end - i - 1))) {
                i = end;
                continue;
            }
        }
        Characters += raw[i];
    }
}

std::string EscapeMarkup(std::string_view foreignText) {
    std::string escaped;
    for (size_t i = 0; i < foreignText.size(); ++i) {
        escaped += foreignText[i];
        // A bracket already followed by the joiner is left alone, so escaping twice adds nothing.
        if (foreignText[i] == '<' && !foreignText.substr(i + 1).starts_with(WordJoinerUtf8)) escaped += WordJoinerUtf8;
    }
    return escaped;
}

}  // namespace engine
