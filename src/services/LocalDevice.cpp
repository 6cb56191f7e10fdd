/*
 * Answers questions about the computer from SDL and Linux system files, and carries out sharing,
 * links and mail. Sharing ends in the clipboard: a picture is first drawn and written as a PNG
 * file, whose path then goes through ShareText. Mail becomes a mailto address and takes the same
 * way as other links, through the checks of OpenAddress to HandToDesktop, which a subclass can
 * replace.
 */
#include "services/LocalDevice.h"

#include <fstream>

#include <SDL.h>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/TextFormat.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/DrawList.h"
#include "foundation/Engine.h"
#include "foundation/TextHelper.h"
#include "presentation/localization/TranslationSystem.h"
#include "services/ServicePanel.h"
#include "services/StandIn.h"

ENUMERATION(Reachability, NotReachable, ReachableThroughCarrier, ReachableThroughLocalNetwork)

// ---- what it is ----

Reachability LocalDevice::Network() const {
    // No network is probed: a failure set for this service is what counts as offline.
    bool isOffline = StandIn::Of("Device.Network").Fail.has_value();
    return isOffline ? Reachability::NotReachable : Reachability::ReachableThroughLocalNetwork;
}

DeviceLanguage LocalDevice::LanguageOf(std::string_view language, std::string_view country) {
    using enum DeviceLanguage;
    static const std::map<std::string_view, DeviceLanguage> languages = {
        {"ar", Arabic},    {"cs", Czech},     {"da", Danish},        {"nl", Dutch},         {"en", English},
        {"et", Estonian},  {"fo", Faroese},   {"fi", Finnish},       {"fr", French},        {"de", German},
        {"el", Greek},     {"he", Hebrew},    {"hu", Hungarian},     {"is", Icelandic},     {"id", Indonesian},
        {"it", Italian},   {"ja", Japanese},  {"ko", Korean},        {"lv", Latvian},       {"lt", Lithuanian},
        {"nb", Norwegian}, {"nn", Norwegian}, {"no", Norwegian},     {"pl", Polish},        {"pt", Portuguese},
        {"ro", Romanian},  {"ru", Russian},   {"sr", SerboCroatian}, {"hr", SerboCroatian}, {"bs", SerboCroatian},
        {"sk", Slovak},    {"sl", Slovenian}, {"es", Spanish},       {"sv", Swedish},       {"th", Thai},
        {"tr", Turkish},   {"uk", Ukrainian}, {"vi", Vietnamese}};
    // Chinese is settled by country before the table is searched: "zh" with "TW" gives
    // ChineseTraditional, with "CN" ChineseSimplified, and with no country plain Chinese.
    if (language == "zh") {
        if (country == "TW" || country == "HK" || country == "MO") return ChineseTraditional;
        return country.empty() ? Chinese : ChineseSimplified;
    }
    auto found = languages.find(language);
    return found == languages.end() ? Other : found->second;
}

DeviceLanguage LocalDevice::Language() const {
    // The caller owns the list from SDL, so the pointer frees it on each return. A null language
    // marks the end of the list, which is why it is tested too.
    std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    if (!locales || !locales->language) return DeviceLanguage::Unknown;
    return LanguageOf(locales->language, locales->country ? locales->country : "");
}

std::string LocalDevice::Model() const {
    std::string name;
    std::getline(std::ifstream("/sys/devices/virtual/dmi/id/product_name"), name);
    return name.empty() ? "PC" : name;
}

std::string LocalDevice::OperatingSystem() const {
    std::ifstream release("/etc/os-release");
    // The prefix has 13 characters and the closing quote is one more. PRETTY_NAME="Debian" has 20,
    // so substr(13, 6) leaves Debian.
    for (std::string line; std::getline(release, line);)
        if (line.starts_with("PRETTY_NAME=\"") && line.ends_with('"')) return line.substr(13, line.size() - 14);
    return SDL_GetPlatform();
}

// ---- what it does ----

void LocalDevice::ShareText(const std::string&, const std::string& text) {
    SDL_SetClipboardText(text.c_str());
    ServicePanel::Say(TranslationSystem::Instance().FormatString("UIFriends_ShareCopied", {text}));
}

void LocalDevice::SharePicture(const std::shared_ptr<engine::Texture>& picture) {
    if (!picture || !GraphicsDevice::IsReady()) return;
    auto size = glm::ivec2(picture->PixelSize());
    auto target = RenderTarget::Create(size.x, size.y);
    DrawList list;
    // With the identity matrix, a corner at -1, -1 and a size of 2 by 2 cover clip space from -1
    // to 1, so the picture fills the target.
    list.AddSprite(*Sprite::Of(picture), {{-1, -1}, {2, 2}}, White);
    GraphicsDevice::DrawTo(target.get());
    GraphicsDevice::Clear(Black);
    GraphicsDevice::Draw(list, Matrix(1));
    std::string file = Files::DataFolder() + "/picture.png";
    // The pixels must be read while the target is still bound. Whether the file was written is
    // looked at only after drawing has been set back to the screen, so a failure does not leave
    // the target bound.
    bool isWritten = WritePng(file, size.x, size.y, GraphicsDevice::ReadRgb());
    GraphicsDevice::DrawTo(nullptr);
    if (isWritten) ShareText("", file);
}

bool LocalDevice::OpenAddress(const std::string& address) {
    std::string lowerCase = LowerCase(address);
    bool isAllowed =
        lowerCase.starts_with("https://") || lowerCase.starts_with("http://") || lowerCase.starts_with("mailto:");
    // Spaces and control characters are refused. Without the cast, a byte such as 0xC3 would be
    // negative where char is signed, and letters outside ASCII would count as control characters.
    bool isPlain =
        std::none_of(address.begin(), address.end(), [](char c) { return (unsigned char)c <= 32 || c == 127; });
    if (isAllowed && isPlain) return HandToDesktop(address);
    Log::Warning("refused to open {:?}", address);
    return false;
}

bool LocalDevice::HandToDesktop(const std::string& address) {
    if (SDL_OpenURL(address.c_str()) == 0) return true;
    Log::Warning("cannot open {}: {}", address, SDL_GetError());
    return false;
}

bool LocalDevice::ComposeMail(const std::string& subject, const std::string& body,
                              const std::vector<std::string>& recipients,
                              const std::shared_ptr<engine::Texture>& picture) {
    if (picture) SharePicture(picture);  // addresses carry none: the player adds it
    std::string to;
    // The comma goes in only from the second recipient on. Encoding keeps a space, an ampersand or
    // a line break in the subject or body from ending its field or failing the check for plain
    // characters in OpenAddress.
    for (const std::string& recipient : recipients) to += (to.empty() ? "" : ",") + PercentEncoded(recipient, "@");
    return OpenAddress("mailto:" + to + "?subject=" + PercentEncoded(subject) + "&body=" + PercentEncoded(body));
}
