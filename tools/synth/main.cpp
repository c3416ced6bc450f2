// synth OUTPUT_FOLDER RECIPE... creates sound files from recipes for sounds and music.
#include <fstream>
#include <iostream>
#include <sstream>

#include "write.h"

int main(int argc, char** argv) {
  if (argc < 3) return std::cerr << "synth OUTPUT_FOLDER RECIPE...\n", 2;
  try {
    // All recipes are read into this before the first piece is mixed, so a file that can't be read
    // ends the run before any sound is written.
    synth::Recipes recipes;
    for (int i = 2; i < argc; ++i) {
      std::ifstream file(argv[i]);
      if (!file) throw std::runtime_error(std::string(argv[i]) + " can't be read");
      synth::readRecipe(argv[i], (std::stringstream() << file.rdbuf()).str(), recipes);
    }
    for (const synth::Piece& piece : recipes.pieces)
      synth::write(synth::mix(piece), std::filesystem::path(argv[1]) / (piece.path + ".ogg"));
  } catch (const std::exception& error) {
    // The first piece that fails also ends the run; sounds written before it stay.
    return std::cerr << "synth: " << error.what() << "\n", 1;
  }
}
