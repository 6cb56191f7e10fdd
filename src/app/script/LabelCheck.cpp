#include "app/script/LabelCheck.h"

#include <unicode/uchar.h>

#include "engine/ui/text/Markup.h"

using namespace engine;

namespace {

// How much wider and higher than its rectangle the text is.
Vector2 Excess(RichTextLabel& label) {
    Vector2 low(1e9f, 1e9f), high = -low;
    for (const CharacterLayout& character : label.Characters()) {
        if (!character.Visible) continue;
        low = glm::min(low, character.Corners[0]);
        high = glm::max(high, character.Corners[2]);
    }
    const Vector2 room = label.Rectangle().Size();
    // Without a width or a height, a label takes what it needs.
    return {room.x > 0 ? high.x - low.x - room.x : 0, room.y > 0 ? high.y - low.y - room.y : 0};
}

bool BreaksAWord(RichTextLabel& label) {
    constexpr char16_t FirstEastAsian = 0x2E80;  // from here on a line may end after any letter
    MarkedText text;
    text.Parse(label.Text(), label.HasMarkup());
    auto isInWord = [&](size_t i) { return text.Characters[i] < FirstEastAsian && u_isalnum(text.Characters[i]); };

    const std::vector<CharacterLayout>& characters = label.Characters();
    for (size_t i = 1; i < characters.size(); ++i)
        if (characters[i].Line != characters[i - 1].Line && isInWord(i - 1) && isInWord(i)) return true;
    return false;
}

std::string WhyNotFitting(RichTextLabel& label) {
    constexpr float Hair = 0.5f;
    constexpr float AirOfALine = 0.2f;  // of the type size: what a line has above and below its letters
    const Vector2 excess = Excess(label);
    const float size = label.UsedSize();
    if (excess.x > Hair) return fmt::format("is {:.0f} too wide at size {:.3g}", std::ceil(excess.x), size);
    if (excess.y > size * AirOfALine + Hair)
        return fmt::format("is {:.0f} too high at size {:.3g}", std::ceil(excess.y), size);
    return BreaksAWord(label) ? fmt::format("breaks a word at size {:.3g}", size) : "";
}

}  // namespace

std::string WhyUnreadable(RichTextLabel& label) {
    // Laid out whole, what would be cut off stands beyond the edges.
    const TextOverflow overflow = label.Overflow();
    label.SetOverflow(TextOverflow::Overflow);
    std::string why = WhyNotFitting(label);
    label.SetOverflow(overflow);
    return why;
}
