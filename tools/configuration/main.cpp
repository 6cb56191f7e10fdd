#include <filesystem>
#include <fstream>
#include <iostream>

#include <nlohmann/json.hpp>

#include "backend/request/Contract.h"

using Json = nlohmann::ordered_json;

// configuration RESULT SECTION.json ...
// The members of "default.json" stand at the top, after the version of the client that is built with them; each other
// file is the section of its name.
int main(int count, char** arguments) {
    Json whole{{"CurrentClientVersion", Backend::ClientVersion}, {"CurrentPatternVersion", Backend::ClientVersion}};
    for (int i = 2; i < count; ++i) {
        std::filesystem::path file = arguments[i];
        std::ifstream text(file);
        try {
            Json section = Json::parse(text, nullptr, true, true);
            if (file.stem() == "default")
                whole.update(section);
            else
                whole[file.stem().string()] = std::move(section);
        } catch (const std::exception& error) {
            std::cerr << file.string() << ": " << error.what() << '\n';
            return 1;
        }
    }
    std::filesystem::create_directories(std::filesystem::path(arguments[1]).parent_path());
    std::ofstream result(arguments[1]);
    result << Json::array({whole}).dump(1) << '\n';
    return result ? 0 : 1;
}
