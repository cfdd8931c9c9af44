/*
 * Writes bundles to a string and reads them from a file or from memory. Opening one checks the
 * header and the whole manifest and builds the tables for lookup, so a bundle with a damaged
 * manifest is never handed out. Contents are read later, one asset at a time, each checked against
 * its own CRC. Both sources go through ReadAt, which keeps each read within the bundle. The writer
 * and ReadManifest must agree on the order and width of the fields.
 */
#include "host/assets/BundleFile.h"

#include <libdeflate.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "host/assets/AssetLoader.h"
#include "host/base/Files.h"
#include "host/base/Folders.h"

namespace host {
namespace {

constexpr char kMagic[4] = {'B', 'N', 'D', 'L'};
constexpr uint32_t kVersion = 1;
// Copied as raw bytes both ways: 16 in all, without padding. Another field or order changes the
// format.
struct Header {
  char magic[4];
  uint32_t version, manifestSize, manifestCrc;
};

uint32_t Crc(std::string_view bytes) { return libdeflate_crc32(0, bytes.data(), bytes.size()); }

// The type of the argument sets how many bytes are written, hence the casts at the calls.
template <class T>
void Put(std::string& out, T value) {
  out.append(reinterpret_cast<const char*>(&value), sizeof value);
}
void Put(std::string& out, const std::string& text) {
  Put(out, uint32_t(text.size()));
  out += text;
}

// Reads what a damaged manifest may not hold: then everything after it is empty and Good() is false.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : left_(bytes) {}
  template <class T>
  T Number() {
    T value{};
    std::string_view bytes = Take(sizeof value);
    if (good_) std::memcpy(&value, bytes.data(), sizeof value);
    return value;
  }
  // A length beyond what is left gives an empty text and spoils the reader.
  std::string Text() { return std::string(Take(Number<uint32_t>())); }
  // How many items follow, of at least `least` bytes each.
  uint32_t Count(size_t least) {
    // Dividing bounds the count before anyone resizes by it: with 70 bytes left and items of at
    // least 33, a count of 3 is refused.
    auto count = Number<uint32_t>();
    if (count > left_.size() / least) good_ = false;
    return good_ ? count : 0;
  }
  bool Good() const { return good_; }

 private:
  // Once good_ is false it stays so, and later numbers come out as zero. Callers can thus read on
  // and ask Good() once at the end.
  std::string_view Take(size_t size) {
    if (size > left_.size()) good_ = false;
    if (!good_) return {};
    std::string_view taken = left_.substr(0, size);
    left_.remove_prefix(size);
    return taken;
  }
  std::string_view left_;
  bool good_ = true;
};

}  // namespace

std::string WriteBundle(std::vector<AssetContent> assets) {
  // Sorted by name, so the order in which the assets were passed in doesn't matter.
  std::sort(assets.begin(), assets.end(), [](auto& a, auto& b) { return a.entry.name < b.entry.name; });
  // The manifest is as long whatever the offsets are: lay it out once to know where the contents begin.
  std::string manifest;
  uint64_t offset = 0;
  for (int round = 0; round < 2; ++round) {
    // One asset "a" without settings or uses makes a manifest of 38 bytes. The first round puts
    // its content at 16, the second at 16 + 38 = 54.
    offset = sizeof(Header) + manifest.size();
    manifest.clear();
    Put(manifest, uint32_t(assets.size()));
    for (auto& [entry, content] : assets) {
      Put(manifest, entry.name);
      Put(manifest, uint8_t(entry.kind));
      Put(manifest, offset);
      Put(manifest, uint64_t(content.size()));
      Put(manifest, Crc(content));
      Put(manifest, entry.settings);
      Put(manifest, uint32_t(entry.uses.size()));
      for (auto& used : entry.uses) Put(manifest, used);
      offset += content.size();
    }
  }
  std::string bundle;
  // After the second round offset is past the last content, which is the length of the whole
  // bundle.
  bundle.reserve(offset);
  Header header{{}, kVersion, uint32_t(manifest.size()), Crc(manifest)};
  std::memcpy(header.magic, kMagic, sizeof kMagic);
  Put(bundle, header);
  bundle += manifest;
  for (auto& asset : assets) bundle += asset.content;
  return bundle;
}

std::shared_ptr<BundleFile> BundleFile::Open(const std::string& path, uint64_t offset, std::string& error) {
  std::shared_ptr<BundleFile> file(new BundleFile);
  file->name_ = path;
  file->file_ = OpenToRead(Folders::FilePath(path));
  struct stat about{};
  // On failure the destructor closes the file if it was opened.
  if (file->file_ < 0 || fstat(file->file_, &about) != 0) {
    error = std::strerror(errno);
    return nullptr;
  }
  file->start_ = offset;
  // An offset past the end leaves a length of 0, so reading the header fails instead of the
  // subtraction wrapping around.
  file->length_ = uint64_t(about.st_size) > offset ? uint64_t(about.st_size) - offset : 0;
  return file->ReadManifest(error) ? file : nullptr;
}

std::shared_ptr<BundleFile> BundleFile::FromMemory(std::string bytes, std::string& error) {
  std::shared_ptr<BundleFile> file(new BundleFile);
  file->memory_ = std::move(bytes);
  file->length_ = file->memory_.size();
  return file->ReadManifest(error) ? file : nullptr;
}

BundleFile::~BundleFile() {
  if (file_ >= 0) close(file_);
}

bool BundleFile::ReadAt(uint64_t offset, void* to, size_t size) const {
  // Subtracts rather than adds, as offset + size could overflow. With a length of 100, 20 bytes at
  // 90 are refused, since only 10 are left.
  if (offset > length_ || size > length_ - offset) return false;
  if (file_ < 0) {
    std::memcpy(to, memory_.data() + offset, size);
    return true;
  }
  for (auto* at = static_cast<char*>(to); size > 0;) {
    // pread leaves the file position alone, so threads can read at once without a lock. It may
    // give fewer bytes than asked, hence the loop.
    ssize_t got = pread(file_, at, size, off_t(start_ + offset));
    if (got <= 0) return false;  // cut short since it was opened
    at += got;
    offset += uint64_t(got);
    size -= size_t(got);
  }
  return true;
}

bool BundleFile::ReadManifest(std::string& error) {
  Header header{};
  // Each reason is set ahead of the checks it belongs to, so they can just return false; success
  // clears it.
  error = "it is no bundle";
  if (!ReadAt(0, &header, sizeof header) || std::memcmp(header.magic, kMagic, sizeof kMagic) != 0) return false;
  error = "it is of version " + std::to_string(header.version);
  if (header.version != kVersion) return false;
  error = "its manifest is damaged";
  if (header.manifestSize > length_) return false;
  std::string manifest(header.manifestSize, 0);
  if (!ReadAt(sizeof header, manifest.data(), manifest.size()) || Crc(manifest) != header.manifestCrc) return false;

  Reader reader(manifest);
  // 33 is the smallest entry: three lengths or counts of 4 bytes, the kind, two numbers of 8 and a
  // CRC of 4.
  entries_.resize(reader.Count(33));
  for (AssetEntry& entry : entries_) {
    entry.name = reader.Text();
    auto kind = reader.Number<uint8_t>();
    if (kind >= uint8_t(AssetKind::Count)) return false;
    entry.kind = AssetKind(kind);
    entry.offset = reader.Number<uint64_t>();
    entry.size = reader.Number<uint64_t>();
    entry.crc = reader.Number<uint32_t>();
    entry.settings = reader.Text();
    entry.uses.resize(reader.Count(4));
    for (auto& used : entry.uses) used = reader.Text();
  }
  if (!reader.Good()) return false;
  byName_.reserve(entries_.size());
  // The keys are views into the names in entries_, which must not change or move from here on. Of
  // two equal names the first is found.
  for (int i = 0; i < int(entries_.size()); ++i) byName_.emplace(entries_[size_t(i)].name, i);
  // Atomics can't be moved, so a vector of the full size replaces the old one instead of a resize.
  made_ = std::vector<std::atomic<bool>>(entries_.size());
  prepared_.resize(entries_.size());
  error.clear();
  return true;
}

int BundleFile::Find(std::string_view name) const {
  auto found = byName_.find(name);
  return found == byName_.end() ? -1 : found->second;
}

// Holds only weak references, so what is prepared goes away with its last holder. A spent one is
// replaced for new callers, while those who hold it keep it. The index must be a valid one, not
// the -1 of Find.
std::shared_ptr<PreparedAsset> BundleFile::Share(int index) {
  std::lock_guard guard(lock_);
  std::weak_ptr<PreparedAsset>& known = prepared_[size_t(index)];
  std::shared_ptr<PreparedAsset> shared = known.lock();
  // Not in one piece with its counter, which outlives it.
  if (!shared || shared->spent) known = shared = std::shared_ptr<PreparedAsset>(new PreparedAsset);
  return shared;
}

std::string BundleFile::Read(const AssetEntry& entry, std::string& error) const {
  std::string content;
  // Tested before the resize, so that a wrong size in the manifest can't ask for huge memory.
  if (entry.offset <= length_ && entry.size <= length_ - entry.offset) {
    content.resize(entry.size);
    if (ReadAt(entry.offset, content.data(), content.size()) && Crc(content) == entry.crc) return content;
  }
  // An asset may be empty by right, so callers must go by the error, which is left as it was on
  // success.
  error = "its content in the bundle " + name_ + " is damaged";
  return {};
}

}  // namespace host
