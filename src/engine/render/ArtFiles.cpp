// How pictures and materials are read from the content folder.
#include <sstream>

#include <malloc.h>

#include "engine/core/Log.h"
#include "engine/core/Loop.h"
#include "engine/core/NodeText.h"
#include "engine/core/Worker.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "engine/render/ArtMemory.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Window.h"

namespace engine {

// Reads textures, sprites, atlases and materials for Resources, and decides when a texture's
// pixels come and go. A texture is loaded from its file's measurements alone; its pixels follow
// when its folder is kept, through GraphicsDevice::Order, or when it is about to be seen, through
// ReadAhead. KeepOnly marks what lies outside the kept folders, and ReleaseUnseen, called from
// there and later by ReleaseRest in the draw phase, frees what is marked. These methods share one
// list of weak pointers, so being listed keeps no texture alive.
class ArtFiles {
public:
    static std::shared_ptr<Asset> ReadTexture(const std::string& file, std::string_view path) {
        PictureFile picture = PictureFile::ReadWithoutPixels(file);
        // With 0 × 0 pixels the constructor makes no buffer, so HasPixels stays false until
        // something reads the file. The true pixel size is filled in from the file right after,
        // for those who only measure.
        std::shared_ptr<Texture> texture(new Texture(0, 0, 4, picture.Size));
        texture->_pixelWidth = picture.PixelWidth;
        texture->_pixelHeight = picture.PixelHeight;
        texture->_file = file;
        texture->SetWrap(picture.RepeatsX ? Wrap::Repeat : Wrap::Clamp, picture.RepeatsY ? Wrap::Repeat : Wrap::Clamp);
        if (IsKept(path)) GraphicsDevice::Order(*texture);
        _textures.push_back(texture);
        return texture;
    }

    // Pixels count from the moment they wait in memory, before the device has them. A texture that
    // is still being read beside the frames has none yet.
    static bool HasPixels(const Texture& texture) { return texture._handle || !texture._waiting.empty(); }

    // In the time that is left, and at least one in two frames.
    static bool ReadAhead(const Texture& texture) {
        // True means "go on and draw". Without a file there is nothing to read, as with letters or
        // a camera's target.
        if (HasPixels(texture) || texture._file.empty()) return true;
        if (Window::IsDrawnWhenRead() || !Window::HasShownAny()) return true;  // then is soon enough
        if (Window::HasSecondContext()) return GraphicsDevice::Order(texture);
        const int64_t picture = RenderPass::PictureNumber();
        // If the last one was read before picture 10, pictures 10 and 11 read another only with
        // time to spare, and picture 12 does so in any case. Thus a game that never has time left
        // still gets on.
        if (picture < _newestRead + 2 && !Loop::HasTimeLeft()) return false;
        _newestRead = picture;
        GraphicsDevice::TakeOver(texture);
        // When this is false the pixels are there already, and the next call returns true at the
        // first check.
        return Loop::HasTimeLeft();  // drawing what it belongs to takes time as well
    }

    static bool IsReading() {
        return std::ranges::any_of(_textures, [](const std::weak_ptr<Texture>& one) {
            // The lock holds the texture for the length of the check, as its last owner may let go
            // of it.
            std::shared_ptr<Texture> texture = one.lock();
            return texture && texture->_coming && !GraphicsDevice::Order(*texture);
        });
    }

    static PictureRows::Detail Detail() { return _detail; }

    // The folders are taken by value because a coroutine outlives the call that made it.
    // FollowWindow also passes _keptFolders itself, and the copy keeps the move below from
    // emptying its own source.
    static Steps<> KeepOnly(std::vector<std::string> folders) {
        _keptFolders = std::move(folders);
        ForEachTexture([](const Texture& texture) {
            // Set and not only added to: a texture that was let go earlier and is kept again now
            // loses its mark before anything frees it.
            texture._isLetGo = HasPixels(texture) && !IsKept(texture.Name());
            _isAnyLeft |= texture._isLetGo;
        });
        if (_isAnyLeft) ReleaseUnseen();
        // A load appends to the list and ForEachTexture erases from it, either of which would
        // break a loop over the original.
        const std::vector<std::weak_ptr<Texture>> textures = _textures;  // others may come between two steps
        for (const std::weak_ptr<Texture>& one : textures) {
            std::shared_ptr<Texture> texture = one.lock();
            if (!texture || HasPixels(*texture) || !IsKept(texture->Name())) continue;
            GraphicsDevice::Order(*texture);
            co_yield Empty;
        }
    }

    static std::shared_ptr<Asset> ReadSprite(const std::string& file, std::string_view path) {
        PictureFile picture = PictureFile::ReadWithoutPixels(file);
        auto sprite = std::make_shared<Sprite>();
        // A picture without a page is its own texture, under the same path. One with a page shares
        // that page's texture with others and shows only its area of it.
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
        // Each line is a name without its folder, and stays the key: in the atlas "ui", the line
        // "button" loads "ui/button" and is found as "button".
        for (std::string name; std::getline(names, name);)
            atlas->Sprites[name] = Resources::Load<Sprite>(std::string(path) + "/" + name);
        return atlas;
    }

    // { "Shader": "Character", "Color": "@cream", "Texture": "world/ice", "_Tint": 0.5, "_TintColor": "#0096FF" }
    static std::shared_ptr<Asset> ReadMaterial(const std::string& file, std::string_view path) {
        JsonTree tree = Json::Parse(Resources::ReadFile("materials/" + std::string(path) + ".json"), file);
        ContentFiles colors;
        auto material = Material::Create("Sprite");
        // The order of the entries doesn't matter, since SetShader keeps the values set before it.
        // A number becomes the first component of a vector, four numbers in an array are taken as
        // they are, and whatever else follows an underscore is read as a colour.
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
    // Stops the whole material when its picture is missing, where a null texture would go
    // unnoticed until it is drawn.
    static std::shared_ptr<Texture> NeedTexture(const std::string& path) {
        if (auto texture = Resources::Load<Texture>(path)) return texture;
        throw std::runtime_error("no picture " + path);
    }

    static bool IsKept(std::string_view path) {
        constexpr std::string_view Pages = "pages/";
        std::string_view drawing = path.substr(path.starts_with(Pages) ? Pages.size() : 0);
        // Keeping "ui" keeps "ui/button" and "pages/ui/button", but keeping "pages/ui" only the
        // latter. The slash stops "ui" from matching "uikit/button".
        return std::ranges::any_of(_keptFolders, [&](const std::string& folder) {
            return path.starts_with(folder + "/") || drawing.starts_with(folder + "/");
        });
    }

    static void ForEachTexture(void (*visit)(const Texture&)) {
        // After this each entry can be locked. The visitor must not load textures, as a new entry
        // could move the list under the loop.
        std::erase_if(_textures, [](const auto& texture) { return texture.expired(); });
        for (const std::weak_ptr<Texture>& texture : _textures) visit(*texture.lock());
    }

    // What still fades out while the next pictures come would only be read again. The others go in the time that is
    // left.
    static void ReleaseUnseen() {
        // Cleared first and set again by each texture that has to stay, so that it ends up true
        // only if work remains for ReleaseRest.
        _isAnyLeft = false;
        ForEachTexture([](const Texture& texture) {
            if (!texture._isLetGo) return;
            const bool canWait = !Window::IsDrawnWhenRead() && !Loop::HasTimeLeft();
            // One drawn in the current picture stays even when there is time.
            if (canWait || texture._lastPicture == RenderPass::PictureNumber()) {
                _isAnyLeft = true;
                return;
            }
            GraphicsDevice::Release(texture);
            texture._isLetGo = false;
        });
        // The next pictures seldom fit into the gaps that these have left. Giving those back takes longer than a frame.
        if (!_isAnyLeft) Worker::Run([] { return malloc_trim(0); });
    }
    static void ReleaseRest() {
        constexpr int PicturesBetween = 4;
        // While some are left, pictures 8, 12 and 16 try again and those between them do nothing.
        if (_isAnyLeft && RenderPass::PictureNumber() % PicturesBetween == 0) ReleaseUnseen();
    }

    // Up to this size the device would draw from the small pictures anyway.
    static void FollowWindow() {
        constexpr Vector2 SmallWindow{1366, 768};
        Vector2 window = Window::PixelSize();
        bool isSmall = window.x <= SmallWindow.x && window.y <= SmallWindow.y;
        // Both sides have to fit: 1366 × 768 is small, 1366 × 769 is not.
        auto detail = isSmall ? PictureRows::Detail::Small : PictureRows::Detail::Full;
        // The exchange stores the new detail before anything is read, so the reads below already
        // use it.
        if (detail == std::exchange(_detail, detail)) return;
        // Pixels of the old detail go, drawn or not. Those of kept folders are read again at once,
        // without a pause between the steps.
        ForEachTexture(GraphicsDevice::Release);
        KeepOnly(_keptFolders).Drain();
    }

    inline static PictureRows::Detail _detail = PictureRows::Detail::Small;
    inline static std::vector<std::string> _keptFolders;
    inline static bool _isAnyLeft = false;  // of those that were let go
    inline static int64_t _newestRead = 0;  // the picture before which one was read ahead
    // Only textures from ReadTexture are listed. Those made from bytes in memory must stay out, as
    // FollowWindow releases all listed ones and they have no file to come back from.
    inline static std::vector<std::weak_ptr<Texture>> _textures;

    // Runs before main, as the initial value of a static member; the value itself only gives the
    // lambda a reason to run.
    inline static const bool _areRegistered = [] {
        const std::vector<std::string> pictures{PictureFile::Extension};
        Resources::Register(typeid(Texture), {"art", pictures, ReadTexture});
        Resources::Register(typeid(Sprite), {"art", pictures, ReadSprite});
        Resources::Register(typeid(SpriteAtlas), {"art", {".atlas"}, ReadAtlas});
        Resources::Register(typeid(Material), {"materials", {".json"}, ReadMaterial});
        Loop::Join(Loop::Phase::Draw, -100, FollowWindow);
        Loop::Join(Loop::Phase::Draw, -100, ReleaseRest);
        // Setting a threshold, here 256 KiB, also stops glibc from raising it by itself whenever a
        // large block is freed.
        mallopt(M_MMAP_THRESHOLD, 256 << 10);  // a large picture's memory goes back to the system with it
        mallopt(M_TRIM_THRESHOLD, 16 << 20);   // but not what every frame needs again
        return true;
    }();
};

// The class above is known only in this file; callers go through ArtMemory.
Steps<> ArtMemory::KeepOnly(std::vector<std::string> folders) { return ArtFiles::KeepOnly(std::move(folders)); }
bool ArtMemory::HasPixels(const Texture& texture) { return ArtFiles::HasPixels(texture); }
bool ArtMemory::ReadAhead(const Texture& texture) { return ArtFiles::ReadAhead(texture); }
bool ArtMemory::IsReading() { return ArtFiles::IsReading(); }
PictureRows::Detail ArtMemory::Detail() { return ArtFiles::Detail(); }

}  // namespace engine
