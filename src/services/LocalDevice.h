#pragma once
#include "platform/Device.h"

// A computer with a keyboard: it shares by way of the clipboard and opens addresses with the desktop.
class LocalDevice : public Device {
public:
    Reachability Network() const override;  // "Device.Network" among the services of the settings: offline
    DeviceLanguage Language() const override;
    std::string Model() const override;
    std::string OperatingSystem() const override;
    std::string AdvertisingId() const override { return ""; }

    void ShareText(const std::string& title, const std::string& text) override;
    void SharePicture(const std::shared_ptr<engine::Texture>& picture) override;
    bool OpenAddress(const std::string& address) override;
    bool ComposeMail(const std::string& subject, const std::string& body, const std::vector<std::string>& recipients,
                     const std::shared_ptr<engine::Texture>& picture) override;

    static DeviceLanguage LanguageOf(std::string_view language, std::string_view country);

protected:
    virtual bool HandToDesktop(const std::string& address);
};
