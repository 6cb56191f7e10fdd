#pragma once
#include <string>
#include <string_view>

void ReplaceAll(std::string& text, std::string_view what, std::string_view with);
std::string_view TrimEnd(std::string_view text);  // of white space
std::string_view Trim(std::string_view text);

// For whatever another player typed, before it enters a label or becomes the parameter of a text: it looks the
// same, but is neither mark-up nor a reference to a translation.
std::string NeutralizeForeignText(std::string_view text);
