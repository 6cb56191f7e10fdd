#pragma once
#include "engine/ui/RichTextLabel.h"
#include "foundation/Engine.h"

// Where a character of a label stands in the world. Zero when there is no such character.
namespace RichTextLabelExtensions {

Vector2 FindCharacterPosition(RichTextLabel& label, int index, TextAlignment alignment);  // tags do not count
Vector2 FindCharacterPosition(RichTextLabel& label, std::string_view character, TextAlignment alignment);

// The point of a box that an alignment means, from (0, 0) at its lower left to (1, 1).
Vector2 ShareOf(TextAlignment alignment);

}  // namespace RichTextLabelExtensions
