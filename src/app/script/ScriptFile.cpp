/*
 * Splits a script's text into first words and the rest, gathering options apart from steps.
 * Included files are read in place, so their lines stand where the include stood.
 */
#include "app/script/ScriptFile.h"

#include <filesystem>
#include <fstream>
#include <iomanip>
#include <iterator>
#include <sstream>

#include <fmt/format.h>

#include "presentation/localization/TextEditing.h"

namespace {

constexpr int DeepestInclude = 8;

void AppendLines(ScriptFile& script, const std::filesystem::path& file, int depth) {
    // The first file has depth 0, so eight includes may nest and a ninth throws, which ends the
    // recursion of a file that includes itself.
    if (depth > DeepestInclude) throw std::runtime_error(file.string() + " includes itself.");
    std::ifstream lines(file);
    std::string written;
    for (int number = 1; std::getline(lines, written); ++number) {
        const std::string_view text = Trim(written);
        if (text.empty() || text.starts_with('#')) continue;
        const std::string_view verb = text.substr(0, text.find(' '));
        ScriptLine line{.Place = fmt::format("{}:{}", file.string(), number),
                        .Verb = std::string(verb),
                        .Rest = std::string(Trim(text.substr(verb.size())))};
        if (verb == "include")
            AppendLines(script, file.parent_path() / line.Rest, depth + 1);
        else if (verb == "options")
            std::ranges::copy(line.Words(), std::back_inserter(script.Options));
        else
            script.Lines.push_back(std::move(line));
    }
    // The loop also stops when the file could not be opened or a read failed; reaching the end
    // tells a whole file from those.
    if (!lines.eof()) throw std::runtime_error(file.string() + " cannot be read.");
}

}  // namespace

std::vector<std::string> ScriptLine::Words() const {
    std::istringstream line(Rest);
    std::vector<std::string> words;
    // A quoted phrase stays one word: Shop "two words" gives Shop and two words.
    for (std::string word; line >> std::quoted(word);) words.push_back(word);
    return words;
}

ScriptFile ScriptFile::Read(const std::string& file) {
    ScriptFile script{.Name = std::filesystem::path(file).stem()};
    AppendLines(script, file, 0);
    return script;
}

bool ScriptFile::HasSteps() const {
    // Blank lines were dropped in reading, so a verb has a first letter to look at.
    return std::ranges::any_of(Lines, [](const ScriptLine& line) { return !std::isdigit(uint8_t(line.Verb[0])); });
}
