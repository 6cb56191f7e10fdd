#pragma once
#include <string>

namespace engine {

// A thing that is loaded by name and shared: texture, sprite, material, mesh, clip, curve, text.
// Held by std::shared_ptr; what is made at run time ends with its last holder.
class Asset {
public:
    virtual ~Asset() = default;
    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }

protected:
    Asset() = default;
    Asset(const Asset&) = default;
    Asset& operator=(const Asset&) = default;

private:
    std::string _name;
};

}  // namespace engine
