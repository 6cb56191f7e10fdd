// How pictures and materials are read from the content folder.
#include <sstream>

#include "engine/core/Log.h"
#include "engine/core/NodeText.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/render/ArtSets.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"

namespace engine {

class ArtFiles {
public:
    static std::shared_ptr<Asset> ReadTexture(const std::string& file, std::string_view path) {
        std::string set = ArtSets::SetOf(path);
        bool isNeeded = set.empty() || set == _keptSet;
        PictureFile picture = PictureFile::Read(file, isNeeded);
        std::shared_ptr<Texture> texture(new Texture(0, 0, 4, picture.Size));
        texture->_pixelWidth = picture.PixelWidth;
        texture->_pixelHeight = picture.PixelHeight;
        texture->_waiting = std::move(picture.Pixels);
        texture->SetWrap(picture.RepeatsX ? Wrap::Repeat : Wrap::Clamp, picture.RepeatsY ? Wrap::Repeat : Wrap::Clamp);
        if (isNeeded) GraphicsDevice::TakeOver(*texture);  // what is loaded ahead costs nothing later
        if (!set.empty()) _texturesOfSets.push_back(texture);
        return texture;
    }

    static bool HasPixels(const Texture& texture) { return texture._handle || !texture._waiting.empty(); }

    static void Fetch(const Texture& texture) {
        if (HasPixels(texture) || ArtSets::SetOf(texture.Name()).empty()) return;
        try {
            PictureFile picture =
                PictureFile::Read(Resources::FindFile("art/" + texture.Name() + PictureFile::Extension));
            bool isTheSame = Vector2(picture.PixelWidth, picture.PixelHeight) == texture.PixelSize();
            if (!isTheSame) throw std::runtime_error("it has changed since the start");
            texture._waiting = std::move(picture.Pixels);
        } catch (const std::exception& error) {
            Log::ErrorOnce("cannot read the picture {}: {}", texture.Name(), error.what());
        }
    }

    static void KeepOnly(const std::string& set) {
        _keptSet = set;
        std::erase_if(_texturesOfSets, [](const auto& texture) { return texture.expired(); });
        for (const std::weak_ptr<Texture>& known : _texturesOfSets) {
            const Texture& texture = *known.lock();
            if (ArtSets::SetOf(texture.Name()) != set) {
                GraphicsDevice::Release(texture);
            } else if (!HasPixels(texture)) {
                Fetch(texture);
                GraphicsDevice::TakeOver(texture);
            }
        }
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

    inline static std::string _keptSet;
    inline static std::vector<std::weak_ptr<Texture>> _texturesOfSets;

    inline static const bool _areRegistered = [] {
        const std::vector<std::string> pictures{PictureFile::Extension};
        Resources::Register(typeid(Texture), {"art", pictures, ReadTexture});
        Resources::Register(typeid(Sprite), {"art", pictures, ReadSprite});
        Resources::Register(typeid(SpriteAtlas), {"art", {".atlas"}, ReadAtlas});
        Resources::Register(typeid(Material), {"materials", {".json"}, ReadMaterial});
        return true;
    }();
};

std::string ArtSets::SetOf(std::string_view picturePath) {
    constexpr std::string_view Pages = "pages/", Sets = "worlds/";
    if (picturePath.starts_with(Pages)) picturePath.remove_prefix(Pages.size());
    if (!picturePath.starts_with(Sets)) return {};
    size_t end = picturePath.find('/', Sets.size());
    return end == picturePath.npos ? "" : std::string(picturePath.substr(0, end));
}

void ArtSets::KeepOnly(const std::string& set) { ArtFiles::KeepOnly(set); }
bool ArtSets::HasPixels(const Texture& texture) { return ArtFiles::HasPixels(texture); }
void ArtSets::Fetch(const Texture& texture) { ArtFiles::Fetch(texture); }

}  // namespace engine
