/*
 * Parses the bundle map in two passes: ReadMeta makes an item of each line, then ReadContent gives
 * the items their names out of the decoded last line. That block has no marks between items, so
 * they must take their parts in the order of the lines. Damage is reported by throwing, and
 * ReadFrom replaces the old contents after everything was read.
 */
#include "resources/bundles/BundleMap.h"

#include <array>
#include <charconv>
#include <cstring>
#include <stdexcept>

#include "host/base/Base64.h"
#include "host/base/Text.h"

namespace Velkin::Resources::Standard {
namespace {

constexpr std::string_view kBlock = "&BundleInfo%";

class BlockReader {
 public:
  explicit BlockReader(std::string_view& block) : left_(block) {}

  void ReadNames(std::vector<std::string>& names) {
    int32_t count;
    std::memcpy(&count, Take(4).data(), 4);
    if (count <= 0) return;
    // Stops a damaged count before reserve asks for a huge amount of memory.
    if (size_t(count) > left_.size()) Short();  // each takes a byte at least
    names.reserve(size_t(count));
    while (count-- > 0) names.emplace_back(Take(ReadLength()));
  }

 private:
  [[noreturn]] static void Short() { throw std::runtime_error("The bundle map's last line is cut off"); }
  std::string_view Take(size_t size) {
    if (size > left_.size()) Short();
    std::string_view taken = left_.substr(0, size);
    left_.remove_prefix(size);
    return taken;
  }
  // Low groups come first, and a byte below 128 ends the number: C8 01 is 72 + (1 << 7) = 200.
  // Five groups are the limit, so a run of high bytes can't go on for ever.
  size_t ReadLength() {
    size_t length = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      auto byte = static_cast<unsigned char>(Take(1)[0]);
      length |= size_t(byte & 127) << shift;
      if (byte < 128) return length;
    }
    Short();
  }

  // A reference, so that what is taken here is also gone for the next item's reader.
  std::string_view& left_;
};

}  // namespace

void VlkBundleMapItem::ReadMeta(std::string_view line) {
  std::array<std::string_view, 6> fields;
  for (size_t i = 0, at = 0; i < fields.size(); ++i) {
    // An empty last field is fine, as `at` then equals the size; "a:b:1::0" has 8 characters, and
    // the sixth field would begin at 9. Fields after the sixth are ignored.
    if (at > line.size()) throw std::runtime_error("The bundle map has a short line: " + std::string(line));
    size_t end = std::min(line.find(':', at), line.size());
    fields[i] = line.substr(at, end - at);
    at = end + 1;
  }
  auto size = host::ParseNumber<int32_t>(fields[2]);
  if (!size) throw std::runtime_error("The bundle map has a file without a size: " + std::string(line));
  Name = fields[0];
  FinalName = fields[1];
  Size = *size;
  MD5 = fields[3];
  IsRaw = fields[4] == "1";
  BundleType = EBundleType(host::ParseNumber<int32_t>(fields[5]).value_or(0));
}

void VlkBundleMapItem::ReadContent(std::string_view& block) {
  // Raw files have no part in the block, so nothing may be taken for them.
  if (IsRaw) return;
  Assets.clear();
  Dependencies.clear();
  BlockReader reader(block);
  reader.ReadNames(Assets);
  reader.ReadNames(Dependencies);
}

void BundleMap::ReadFrom(std::string_view text) {
  std::vector<VlkBundleMapItem> bundles;
  while (!text.empty()) {
    if (text.starts_with(kBlock)) {
      text = text.substr(0, text.find_first_of("\r\n"));
      // Skips one character behind the mark, whichever it is.
      std::string block = host::FromBase64(text.substr(std::min(kBlock.size() + 1, text.size())));
      std::string_view left = block;
      for (VlkBundleMapItem& item : bundles) item.ReadContent(left);
      break;
    }
    size_t end = std::min(text.find_first_of("\r\n"), text.size());
    bundles.emplace_back().ReadMeta(text.substr(0, end));
    // "\r\n" counts as one line end, as do "\r" and "\n" alone. An empty line in between isn't
    // skipped: ReadMeta throws for it.
    text.remove_prefix(std::min(end + (text.substr(end).starts_with("\r\n") ? 2 : 1), text.size()));
  }
  bundles_ = std::move(bundles);
  byName_.clear();
  byName_.reserve(bundles_.size());
  // Keys and pointers refer into bundles_, so the index is built after the move and bundles_
  // mustn't change without it.
  for (const VlkBundleMapItem& item : bundles_) byName_[item.Name] = &item;
}

const VlkBundleMapItem* BundleMap::VlkBundleMapItemFromName(std::string_view name) const {
  auto found = byName_.find(name);
  return found == byName_.end() ? nullptr : found->second;
}

bool IsPlainFileName(std::string_view name) {
  // The length of 3 is needed for the null character to be among those searched for.
  return !name.empty() && name != "." && name != ".." && name.find_first_of(std::string_view("/\\\0", 3)) == name.npos;
}

}  // namespace Velkin::Resources::Standard
