#pragma once
// Makes bundles from files that people write: JSON, PNG, glTF, fonts, texts. The packer and tests use it.
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct PackFile {
  std::string name;  // under which the game asks for it
  std::string content;
};

// The extension says what a file is: .prefab, .asset, .mat and .scene are JSON; .png, .jpg, .glb, .gltf, .ttf, .otf and
// .shader as usual; anything else is kept as it is. "icon.png.json" sets how icon.png is sampled and cut. The same files
// give the same bundle. A file that can't be read later throws std::runtime_error here, with its name.
// `elsewhere` are assets of other bundles that these may use.
std::string PackBundle(std::vector<PackFile> files, const std::vector<std::string>& elsewhere = {});

// Names, and the assets of other bundles that each bundle uses, of a bundle made by PackBundle.
struct PackList {
  std::vector<std::string> assets, uses;
};
PackList ListBundle(std::string_view bundle);

}  // namespace host
