/*
 * Finds a point on a character's box in world space. A search by text is turned into an index and
 * handed to the search by index, where the alignment picks the point between the box's corners.
 */
#include "presentation/widgets/RichTextLabelExtensions.h"

namespace RichTextLabelExtensions {

Vector2 ShareOf(TextAlignment alignment) {
    // They are numbered row by row, from the top left.
    const int column = int(alignment) % 3, row = int(alignment) / 3;
    // Halves, as there are three columns and rows: the value 5 is column 2, row 1, and gives (1,
    // 0.5), the middle of the right edge.
    return {float(column) / 2, 1 - float(row) / 2};
}

Vector2 FindCharacterPosition(RichTextLabel& label, int index, TextAlignment alignment) {
    const bool isAlignment = alignment >= TextAlignment::TopLeft && alignment <= TextAlignment::BottomRight;
    if (!isAlignment || index < 0 || index >= label.CharacterCount()) return {0, 0};
    const CharacterLayout& character = label.Characters()[size_t(index)];
    const Vector2 bottomLeft = character.Corners[0], topRight = character.Corners[2];
    return label.Node().ToWorld(glm::mix(bottomLeft, topRight, ShareOf(alignment)));
}

Vector2 FindCharacterPosition(RichTextLabel& label, std::string_view character, TextAlignment alignment) {
    const std::string_view text = label.Text();
    const size_t place = text.find(character);
    if (place == text.npos) return {0, 0};
    // The match was found in the text with its tags, but the index counts shown characters, so the
    // part before it is counted anew.
    return FindCharacterPosition(label, TextBlock::CountShown(text.substr(0, place)), alignment);
}

}  // namespace RichTextLabelExtensions
