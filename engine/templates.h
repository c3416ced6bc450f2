// Templates: objects described by files. content/templates/Folder/Name.xml is the template "Folder/Name",
// content/effects/Name.xml is "effect/Name"; content/templates/README.md tells how to write them.
// Each is read once, when it is first asked for (templateNamed, instantiate in node.h).
#pragma once
#include "files.h"

struct TemplateFile {
  std::string name;  // as its file is spelled
  std::string text;
};

// Gives the file of a name in small letters, or nothing.
using TemplateSource = std::function<std::optional<TemplateFile>(const std::string& name)>;
void setTemplateSource(TemplateSource source);  // forgets what was read of the last one

// layer="console": the game's layers, the lowest first; they count from 1.
inline std::span<const std::string_view> layerNames;

inline bool templateSamples = false;  // previews: sample-text="3 / 5" shows what code will write

TemplateSource templatesIn(const files::Path& content);                // plain files, for tools and tests
std::vector<std::string> templateNamesIn(const files::Path& content);  // sorted
