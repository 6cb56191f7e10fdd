// Turns the drawings below content/art into the pictures that the game loads:
//   pictures CONTENT OUTPUT
// Only what changed is drawn anew. Small pictures are also put together on pages.
#include <algorithm>
#include <atomic>
#include <fstream>
#include <iostream>
#include <mutex>
#include <set>
#include <span>

#define STB_RECT_PACK_IMPLEMENTATION
#include <stb/stb_rect_pack.h>

#include "../InParallel.h"
#include "Drawing.h"

namespace fs = std::filesystem;
using engine::PictureFile;

namespace {

constexpr int PageSize = 2048;
// With its rim such a picture takes at most 708 pixels a side, so a single one fits on an empty
// page. MakePage relies on this to come to an end.
constexpr int LargestOnPage = 700;  // pixels of the longer side
constexpr int Rim = 4;              // pixels around a picture that repeat its edge, so that none shines into the next

// Pictures of one folder at the top share their pages, but for the folders whose members are seen one at a time.
std::string PageFolder(const std::string& path) {
    // "worlds/forest/tree" answers "worlds/forest", while "worlds/tree" has no second slash and
    // answers "worlds".
    for (std::string_view apart : {"worlds/", "seasons/", "Lunsa/"})
        if (path.starts_with(apart) && path.find('/', apart.size()) != path.npos)
            return path.substr(0, path.find('/', apart.size()));
    return path.substr(0, path.find('/'));
}

// FindDrawings fills in all but IsNew. DrawChanged sets that once the target is written, and main
// repacks the folders that have new items.
struct Item {
    std::string Path;  // without extension, below the art folder
    fs::path Source, Target;
    bool IsNew = false;

    std::string Folder() const { return PageFolder(Path); }
};

std::vector<Item> FindDrawings(const fs::path& art, const fs::path& output) {
    std::vector<Item> items;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(art)) {
        if (entry.path().extension() != ".svg") continue;
        std::string path = entry.path().lexically_relative(art).replace_extension().generic_string();
        items.push_back({path, entry.path(), output / (path + PictureFile::Extension)});
    }
    // A directory is walked in no fixed order. Sorting gives pages and lists the same order in
    // each run, which WriteIfOther needs to recognize an unchanged list.
    std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.Path < b.Path; });
    return items;
}

// False when a drawing has a fault.
bool DrawChanged(std::vector<Item>& items, const fs::path& colorFile, fs::file_time_type toolTime) {
    // A newer tool or color file makes every picture out of date, not only those whose drawing
    // changed.
    fs::file_time_type common = std::max(toolTime, fs::last_write_time(colorFile));
    ColorNames colors = ReadColorNames(colorFile);
    std::atomic<bool> allWorked = true;
    std::mutex printing;
    InParallel(items.size(), [&](size_t i) {
        // Each call writes only to its own item, so IsNew needs no lock.
        Item& item = items[i];
        if (fs::exists(item.Target) &&
            fs::last_write_time(item.Target) > std::max(common, fs::last_write_time(item.Source)))
            return;
        try {
            PictureFile picture = Draw(item.Source, colors);
            fs::create_directories(item.Target.parent_path());
            picture.Write(item.Target);
            item.IsNew = true;
        } catch (const std::exception& error) {
            allWorked = false;
            std::lock_guard lock(printing);
            std::cerr << item.Source.string() << ": " << error.what() << "\n";
        }
    });
    return allWorked;
}

// ---- pages -----------------------------------------------------------------------------------------

bool FitsOnPage(const PictureFile& picture) {
    // Wrapping works on a whole texture, not on a part of it, so a picture that repeats has to
    // stay alone.
    return picture.IsFine() && !picture.RepeatsX && !picture.RepeatsY &&
           std::max(picture.PixelWidth, picture.PixelHeight) <= LargestOnPage;
}

// Finds a place for each picture on a square page, or answers an empty list if even one does not
// fit. The id is the index of the picture, and width and height include both rims: 100 by 50
// pixels take 108 by 58. No pictures give the same empty answer as a failure.
std::vector<stbrp_rect> Arrange(std::span<const PictureFile> pictures, int size) {
    std::vector<stbrp_rect> places;
    for (const PictureFile& picture : pictures)
        places.push_back({int(places.size()), picture.PixelWidth + 2 * Rim, picture.PixelHeight + 2 * Rim, 0, 0, 0});
    std::vector<stbrp_node> room{size_t(size)};
    stbrp_context context;
    stbrp_init_target(&context, size, size, room.data(), size);
    if (!stbrp_pack_rects(&context, places.data(), int(places.size()))) places.clear();
    return places;
}

// `left` and `bottom` are where the picture itself begins. The rim is written before them, so both
// must be at least Rim.
void Copy(const PictureFile& picture, PictureFile& page, int left, int bottom) {
    for (int y = -Rim; y < picture.PixelHeight + Rim; ++y)
        for (int x = -Rim; x < picture.PixelWidth + Rim; ++x) {
            // For a width of 100, x from -4 to -1 reads column 0 and x from 100 to 103 reads
            // column 99.
            int fromX = std::clamp(x, 0, picture.PixelWidth - 1), fromY = std::clamp(y, 0, picture.PixelHeight - 1);
            std::copy_n(&picture.Pixels[size_t(fromY * picture.PixelWidth + fromX) * 4], 4,
                        &page.Pixels[size_t((bottom + y) * page.PixelWidth + left + x) * 4]);
        }
}

// Puts as many of the pictures as fit, from the first on, onto a page; returns how many.
size_t MakePage(std::span<PictureFile> pictures, const std::string& name, const fs::path& output) {
    size_t count = pictures.size();
    std::vector<stbrp_rect> places;
    // While the pictures do not fit, about an eighth is dropped from the end: 100, 87, 76. At
    // least one picture must be given, since the loop takes an empty list for a failure and would
    // not end.
    int size = PageSize;
    while ((places = Arrange(pictures.first(count), size)).empty()) count = count * 7 / 8;
    // Halves the page while all chosen pictures still fit. The size changes only after a success,
    // so it matches `places`.
    for (std::vector<stbrp_rect> closer; !(closer = Arrange(pictures.first(count), size / 2)).empty(); size /= 2)
        places = closer;

    constexpr int Step = 16;  // so that it can be halved again and again
    int height = 0;
    // Only the height in use is kept, rounded up: 708 becomes 720.
    for (const stbrp_rect& place : places) height = std::max(height, (place.y + place.h + Step - 1) / Step * Step);
    PictureFile page{.PixelWidth = size, .PixelHeight = height, .Size = {size, height}, .SmallShare = 0.5f};
    page.Pixels.resize(size_t(size) * size_t(height) * 4);
    for (const stbrp_rect& place : places) {
        PictureFile& picture = pictures[size_t(place.id)];
        Copy(picture, page, place.x + Rim, place.y + Rim);
        picture.Page = name;
        // The area leaves out the rim and is a share of the page: on a page 1024 wide, a picture
        // whose place begins at 0 has its left edge at 4/1024.
        picture.PageArea = {engine::Vector2(place.x + Rim, place.y + Rim) / page.Size,
                            engine::Vector2(picture.PixelWidth, picture.PixelHeight) / page.Size};
    }
    fs::create_directories((output / name).parent_path());
    page.Write(output / (name + PictureFile::Extension));
    return count;
}

void MakePages(const std::vector<const Item*>& items, const std::string& folder, const fs::path& output) {
    std::vector<PictureFile> pictures;
    std::vector<const Item*> packed;
    for (const Item* item : items) {
        if (!FitsOnPage(PictureFile::ReadWithoutPixels(item->Target))) continue;
        pictures.push_back(PictureFile::ReadAll(item->Target));
        packed.push_back(item);
    }
    fs::path pages = output / "pages" / folder;
    fs::create_directories(pages);
    // Subfolders stay, since "pages/worlds" may hold the pages of "worlds/forest" beside its own.
    for (const fs::directory_entry& earlier : fs::directory_iterator(pages))
        if (earlier.is_regular_file()) fs::remove(earlier);  // there may be fewer now
    // `rest` points into `pictures`, which must not grow from here on. Through it MakePage notes
    // page and area in each picture.
    std::span<PictureFile> rest = pictures;
    for (int number = 1; !rest.empty(); ++number)
        rest = rest.subspan(MakePage(rest, "pages/" + folder + "/" + std::to_string(number), output));
    // Only now do the files learn their page and area. pictures[i] belongs to packed[i].
    for (size_t i = 0; i < packed.size(); ++i) pictures[i].Write(packed[i]->Target);
}

// ---- the output folder -------------------------------------------------------------------------------

void WriteIfOther(const fs::path& file, const std::string& text) {
    std::ifstream old(file);
    if (old && std::string(std::istreambuf_iterator<char>(old), {}) == text) return;
    std::ofstream(file) << text;
}

// For each folder the names of its pictures, by which it can be loaded as a whole.
void ListFolders(const std::vector<Item>& items, const fs::path& output) {
    std::map<std::string, std::string> names;
    // This is the folder directly above the picture, not that of PageFolder. Pictures at the top
    // are in no list.
    for (const Item& item : items)
        if (size_t slash = item.Path.rfind('/'); slash != item.Path.npos)
            names[item.Path.substr(0, slash)] += item.Path.substr(slash + 1) + "\n";
    for (auto& [folder, text] : names) WriteIfOther(output / (folder + ".atlas"), text);
}

// Pictures whose drawing is gone. Answers the folders that lost one.
std::set<std::string> RemoveOrphans(const std::vector<Item>& items, const fs::path& output) {
    std::set<fs::path> wanted;
    for (const Item& item : items) wanted.insert(item.Target);
    // Gathered first, since removing files during the walk could disturb it.
    std::vector<fs::path> orphans;
    std::set<std::string> folders;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(output)) {
        fs::path place = entry.path().lexically_relative(output);
        // Pages have the same extension but no drawing, and would otherwise count as orphans.
        if (entry.path().extension() != PictureFile::Extension || *place.begin() == "pages" ||
            wanted.contains(entry.path()))
            continue;
        orphans.push_back(entry.path());
        folders.insert(PageFolder(place.generic_string()));
    }
    for (const fs::path& orphan : orphans) fs::remove(orphan);
    return folders;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "pictures CONTENT OUTPUT\n";
        return 2;
    }
    fs::path content = arguments[1], output = arguments[2];
    try {
        fs::create_directories(output);
        std::vector<Item> items = FindDrawings(content / "art", output);
        // On Linux this path leads to the running program, so a new build draws everything anew.
        if (!DrawChanged(items, content / "styles/colors.json", fs::last_write_time("/proc/self/exe"))) return 1;

        std::set<std::string> changed = RemoveOrphans(items, output);
        // Holds pointers into `items`, which must not change size any more.
        std::map<std::string, std::vector<const Item*>> folders;
        for (const Item& item : items) {
            folders[item.Folder()].push_back(&item);
            if (item.IsNew) changed.insert(item.Folder());
        }
        // A folder that lost its last picture gets an empty list here, with which MakePages only
        // clears the old pages.
        for (const std::string& folder : changed) MakePages(folders[folder], folder, output);
        ListFolders(items, output);
    } catch (const std::exception& error) {
        std::cerr << "pictures: " << error.what() << "\n";
        return 1;
    }
}
