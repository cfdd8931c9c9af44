#pragma once
// The file format of bundles: a header, the manifest, then the content of each asset as it is.
//
//   "BNDL"  version u32  manifest length u32  CRC32 of the manifest u32
//   manifest: asset count u32, then for each: name, kind u8, offset u64, size u64, CRC32 of the content u32, settings,
//             how many assets of this or other bundles it uses u32, their names
//
// Little-endian; texts are their length as u32 and UTF-8. Offsets count from the header.
#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace host {

struct PreparedAsset;

enum class AssetKind : uint8_t { Text, Picture, Model, Font, Shader, Template, Data, Material, Scene, Count };

struct AssetEntry {
  std::string name;
  AssetKind kind = AssetKind::Text;
  uint64_t offset = 0, size = 0;
  uint32_t crc = 0;
  std::string settings;  // JSON: how a picture is sampled and cut
  std::vector<std::string> uses;
};

struct AssetContent {
  AssetEntry entry;  // offset, size and CRC are worked out
  std::string content;
};

// The same assets give the same bytes.
std::string WriteBundle(std::vector<AssetContent> assets);

// An open bundle. Any thread reads from it.
class BundleFile {
 public:
  // None with the reason in `error`. The path may be a packaged address; the bundle begins at `offset`.
  static std::shared_ptr<BundleFile> Open(const std::string& path, uint64_t offset, std::string& error);
  static std::shared_ptr<BundleFile> FromMemory(std::string bytes, std::string& error);
  ~BundleFile();

  const std::vector<AssetEntry>& Entries() const { return entries_; }
  // -1 where it has no such asset.
  int Find(std::string_view name) const;
  // Empty content with a reason in `error` where the file is damaged.
  std::string Read(const AssetEntry& entry, std::string& error) const;

  // Workers need not decode an asset that is made, or whose bundle is closed.
  bool IsWanted(int index) const { return !closed_ && !made_[size_t(index)]; }
  void MarkMade(int index, bool made) { made_[size_t(index)] = made; }
  // The same for all who ask while one of them holds it.
  std::shared_ptr<PreparedAsset> Share(int index);
  void MarkClosed() { closed_ = true; }

  // Path, or "memory", for logs.
  const std::string& Name() const { return name_; }

 private:
  BundleFile() = default;
  bool ReadManifest(std::string& error);
  bool ReadAt(uint64_t offset, void* to, size_t size) const;

  std::string name_ = "memory", memory_;
  int file_ = -1;
  uint64_t start_ = 0, length_ = 0;
  std::vector<AssetEntry> entries_;
  std::unordered_map<std::string_view, int> byName_;
  std::vector<std::atomic<bool>> made_;
  std::mutex lock_;
  std::vector<std::weak_ptr<PreparedAsset>> prepared_;
  std::atomic<bool> closed_{false};
};

}  // namespace host
