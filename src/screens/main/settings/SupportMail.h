#pragma once
#include <string>
#include <string_view>

// Begins a mail to the address of the setting "supportAddress", with all that is needed to find the player. His id
// is labelled with the setting "backendName".
void ComposeSupportMail(const std::string& subject, std::string_view ending);
