#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/render/Assets.h"
#include "platform/Service.h"

enum class Reachability { NotReachable, ReachableThroughCarrier, ReachableThroughLocalNetwork };

// The device's language, by the numbers that the choice of a translation goes by.
enum class DeviceLanguage {
    Other = 0,
    Arabic = 1,
    Chinese = 6,
    Czech = 7,
    Danish = 8,
    Dutch,
    English,
    Estonian,
    Faroese,
    Finnish,
    French,
    German,
    Greek,
    Hebrew,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Latvian,
    Lithuanian,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Slovenian,
    Spanish,
    Swedish,
    Thai,
    Turkish,
    Ukrainian,
    Vietnamese,
    ChineseSimplified = 40,
    ChineseTraditional = 41,
    Unknown = 42,
};

// The phone or computer that the game runs on.
class Device : public Service<Device> {
public:
    virtual ~Device() = default;
    virtual Reachability Network() const = 0;
    virtual DeviceLanguage Language() const = 0;
    virtual std::string Model() const = 0;
    virtual std::string OperatingSystem() const = 0;
    virtual std::string AdvertisingId() const = 0;  // empty when refused

    virtual void ShareText(const std::string& title, const std::string& text) = 0;
    virtual void SharePicture(const std::shared_ptr<engine::Texture>& picture) = 0;
    // Web and mail addresses only, some come from servers; false for all others.
    virtual bool OpenAddress(const std::string& address) = 0;
    virtual bool ComposeMail(const std::string& subject, const std::string& body,
                             const std::vector<std::string>& recipients,
                             const std::shared_ptr<engine::Texture>& picture = nullptr) = 0;
};
