/*
 * Reads the first line of a text resource and shows it in a label, or "Not found" when it is
 * missing or empty.
 */
#include "devtools/diagnostics/SVNRevisionReader.h"

#include "engine/data/Resources.h"

COMPONENT(RevisionLabel, Component)

std::string SVNRevisionReader::FetchSVNRevision() {
    std::string revision = LoadSVNRevisionFromFile();
    return revision.empty() ? "Not found" : revision;
}

std::string SVNRevisionReader::LoadSVNRevisionFromFile() {
    auto file = Resources::Load<TextAsset>("SVNRevision");
    // Without a line break, find returns npos and the whole text is taken.
    return file ? file->Text.substr(0, file->Text.find('\n')) : "";
}
