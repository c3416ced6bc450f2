// Templates: objects described by XML files. content/templates/Folder/Name.xml is the template "Folder/Name",
// content/effects/Name.xml is "effect/Name". content/templates/README.md explains how to write them. Each file is read once,
// when first needed (templateNamed, instantiate in node.h).
#pragma once
#include "files.h"

struct TemplateFile {
  std::string name;  // in the file's own spelling
  std::string text;
};

// Returns the file for a name in lower case, or none.
using TemplateSource = std::function<std::optional<TemplateFile>(const std::string& name)>;
void setTemplateSource(TemplateSource source);  // also drops all templates from the previous source

// The game's layers for layer="console", the lowest first. Their numbers start at 1.
inline std::span<const std::string_view> layerNames;

inline bool templateSamples = false;  // for previews: sample-text="3 / 5" shows a text that code sets in the game

TemplateSource templatesIn(const files::Path& content);                // reads plain files, for tools and tests
std::vector<std::string> templateNamesIn(const files::Path& content);  // sorted
