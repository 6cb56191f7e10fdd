#pragma once
#include <string>

#include "engine/ui/RichTextLabel.h"

// What is wrong with a label as it stands, as the end of a sentence; empty when it can be read whole.
std::string WhyUnreadable(engine::RichTextLabel& label);
