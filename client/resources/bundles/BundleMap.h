#pragma once
// The bundle map: which files there are, and what is in the bundles among them. A text:
//
//   town:town_1a2b3c4d.bundle:48213:5d41402abc4b2a76b9719d911017c592:0:0     name, file, size, MD5, raw, type
//   intro:intro.mp4:1048576::1:0
//   &BundleInfo%:AgAAAAxIb3VzZS5w...
//
// The last line is Base64 of, for each bundle in order: the number of its assets (32 bits) and their names, each behind its
// length in groups of 7 bits; then the same for the bundles that it needs. What follows is never read.
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Velkin::Resources::Standard {

// Bit 0 marks patches.
enum class EBundleType : int16_t { None = 0, PatchBundle = 1, AdditionalBundle = 2 };

struct VlkBundleMapItem {
  std::string Name, FinalName;
  int32_t Size = 0;
  std::string MD5;
  bool IsRaw = false;  // a file that is read by its path
  EBundleType BundleType = EBundleType::None;
  std::vector<std::string> Assets, Dependencies;

  // Both throw std::runtime_error for what they can't read.
  void ReadMeta(std::string_view line);
  void ReadContent(std::string_view& block);  // takes its part from the front
  std::string ToString() const { return Name + ":" + FinalName; }
};

class BundleMap {
 public:
  BundleMap() = default;
  BundleMap(BundleMap&&) = default;
  BundleMap& operator=(BundleMap&&) = default;

  // Throws for what is no bundle map; the map is then as it was.
  void ReadFrom(std::string_view text);

  const std::vector<VlkBundleMapItem>& Bundles() const { return bundles_; }
  const std::unordered_map<std::string_view, const VlkBundleMapItem*>& BundlesMap() const { return byName_; }
  // The last one of that name; none where there is none.
  const VlkBundleMapItem* VlkBundleMapItemFromName(std::string_view name) const;

 private:
  std::vector<VlkBundleMapItem> bundles_;
  std::unordered_map<std::string_view, const VlkBundleMapItem*> byName_;
};

// Whether a server may name a file so: it then lies in the folder that it is meant for.
bool IsPlainFileName(std::string_view name);

}  // namespace Velkin::Resources::Standard
