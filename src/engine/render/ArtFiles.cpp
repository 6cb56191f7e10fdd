// How pictures and materials are read from the content folder.
#include <sstream>

#include "engine/core/NodeText.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"

namespace engine {

class ArtFiles {
public:
    static std::shared_ptr<Asset> ReadTexture(const std::string& file, std::string_view) {
        PictureFile picture = PictureFile::Read(file);
        std::shared_ptr<Texture> texture(new Texture(picture.PixelWidth, picture.PixelHeight, 4, picture.Size));
        texture->_waiting = std::move(picture.Pixels);
        texture->SetWrap(picture.RepeatsX ? Wrap::Repeat : Wrap::Clamp, picture.RepeatsY ? Wrap::Repeat : Wrap::Clamp);
        GraphicsDevice::TakeOver(*texture);  // what is loaded ahead costs nothing later
        return texture;
    }

    static std::shared_ptr<Asset> ReadSprite(const std::string& file, std::string_view path) {
        PictureFile picture = PictureFile::Read(file, false);
        auto sprite = std::make_shared<Sprite>();
        sprite->Texture = Resources::Load<Texture>(picture.Page.empty() ? path : picture.Page);
        if (!picture.Page.empty()) sprite->Area = picture.PageArea;
        sprite->Size = picture.Size;
        sprite->Pivot = picture.Pivot;
        sprite->Borders = picture.Borders;
        return sprite;
    }

    // All pictures of a folder.
    static std::shared_ptr<Asset> ReadAtlas(const std::string&, std::string_view path) {
        auto atlas = std::make_shared<SpriteAtlas>();
        std::istringstream names(Resources::ReadFile("art/" + std::string(path) + ".atlas"));
        for (std::string name; std::getline(names, name);)
            atlas->Sprites[name] = Resources::Load<Sprite>(std::string(path) + "/" + name);
        return atlas;
    }

    // { "Shader": "Character", "Color": "@cream", "Texture": "world/ice", "_Tint": 0.5, "_TintColor": "#0096FF" }
    static std::shared_ptr<Asset> ReadMaterial(const std::string& file, std::string_view path) {
        JsonTree tree = Json::Parse(Resources::ReadFile("materials/" + std::string(path) + ".json"), file);
        ContentFiles colors;
        auto material = Material::Create("Sprite");
        for (auto& [name, value] : tree.items()) {
            if (name == "Shader")
                material->SetShader(Shader::Find(value.get<std::string>()));
            else if (name == "Texture")
                material->SetMainTexture(NeedTexture(value.get<std::string>()));
            else if (name == "Color")
                material->SetMainColor(colors.ReadColor(value));
            else if (name[0] != '_')
                throw std::runtime_error("a material has no " + name);
            else if (value.is_number())
                material->SetFloat(name, value.get<float>());
            else if (value.is_array() && value.size() == 4 && value[0].is_number())
                material->SetVector(
                    name, {value[0].get<float>(), value[1].get<float>(), value[2].get<float>(), value[3].get<float>()});
            else
                material->SetColor(name, colors.ReadColor(value));
        }
        return material;
    }

private:
    static std::shared_ptr<Texture> NeedTexture(const std::string& path) {
        if (auto texture = Resources::Load<Texture>(path)) return texture;
        throw std::runtime_error("no picture " + path);
    }

    inline static const bool _areRegistered = [] {
        const std::vector<std::string> pictures{PictureFile::Extension};
        Resources::Register(typeid(Texture), {"art", pictures, ReadTexture});
        Resources::Register(typeid(Sprite), {"art", pictures, ReadSprite});
        Resources::Register(typeid(SpriteAtlas), {"art", {".atlas"}, ReadAtlas});
        Resources::Register(typeid(Material), {"materials", {".json"}, ReadMaterial});
        return true;
    }();
};

}  // namespace engine
