/*
 * Gathers the player's name and id, the device, its system and the game version into one mail
 * body, then hands it to the device's mail composer. The caller's ending comes last, after these
 * lines.
 */
#include "screens/main/settings/SupportMail.h"

#include "engine/core/Application.h"
#include "engine/data/Preferences.h"
#include "metagame/Meta.h"
#include "platform/Device.h"

// In English whatever the game's language: it is for those who answer.
void ComposeSupportMail(const std::string& subject, std::string_view ending) {
    Device& device = Device::Current();
    std::string body = "\nPlayer Name: " + Meta::Player().DisplayName;
    // Without the setting the line begins with "Backend ID: ".
    body += "\n" + Preferences::Setting("backendName", "Backend") + " ID: " + Meta::PlayerID();
    body += "\nDevice Model: " + device.Model();
    body += "\nOS: " + device.OperatingSystem();
    body += "\nGame Version: " + Application::Version();
    body += ending;
    device.ComposeMail(subject, body, {Preferences::Setting("supportAddress", "support@tumblegrove.invalid")});
}
