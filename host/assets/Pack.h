#pragma once
// Makes bundles from files that people write: JSON, PNG, glTF, fonts, texts. The packer and tests use it. The same files
// give the same bytes. A file that can't be right throws std::runtime_error with its name.
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct PackFile {
  std::string name;  // under which the game asks for it
  std::string content;
};

// The extension says what a file is: .prefab, .asset, .mat and .scene are JSON; .png, .jpg, .glb, .gltf, .ttf, .otf and
// .shader as usual; anything else is kept as it is. "icon.png.json" sets how icon.png is sampled and cut,
// "main.ttf.json" what main.ttf falls back to. Links are followed.
// `elsewhere` are assets of other bundles that these may use.
std::string PackBundle(const std::vector<PackFile>& files, const std::vector<std::string>& elsewhere = {});

struct PackList {
  std::vector<std::string> assets;
  std::vector<std::string> uses;  // of other bundles
};
PackList ListBundle(std::string_view bundle);

// Packs a whole folder of content:
//   builtin/   builtin.bundle, whose assets are named by their path
//   files/     copied as they are
//   raw/       copied, and listed in the bundle map
//   NAME/      a bundle NAME, whose assets are named by their file name alone
// The bundle map lists name, file, size, MD5 and content of all but the first two. Bundles that an earlier run left in `to`
// are removed. With a folder `cache`, a bundle whose files are as they were isn't packed again.
void PackFolder(const std::string& from, const std::string& to, const std::string& map = "bundlemap.map.txt",
                const std::string& cache = {});

}  // namespace host
