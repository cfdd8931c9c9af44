#include "resources/update/BsPatch.h"

#include <bzlib.h>

#include <future>
#include <limits>
#include <stdexcept>

namespace SlgGame {
namespace {

[[noreturn]] void Refuse() { throw std::runtime_error("The patch is broken"); }

// One of the three packed blocks.
class Block {
 public:
  explicit Block(std::string_view packed) {
    stream_.next_in = const_cast<char*>(packed.data());
    stream_.avail_in = unsigned(packed.size());
    if (BZ2_bzDecompressInit(&stream_, 0, 0) != BZ_OK) throw std::bad_alloc();
  }
  ~Block() { BZ2_bzDecompressEnd(&stream_); }
  Block(const Block&) = delete;

  void Read(char* to, size_t size) {
    stream_.next_out = to;
    stream_.avail_out = unsigned(size);
    while (stream_.avail_out > 0) {
      int result = BZ2_bzDecompress(&stream_);
      if (result == BZ_STREAM_END ? stream_.avail_out > 0 : result != BZ_OK || (stream_.avail_in == 0 && stream_.avail_out > 0))
        Refuse();
    }
  }

 private:
  bz_stream stream_{};
};

// Seven bytes of a number and one more, whose highest bit is the sign.
int64_t Number(const char* bytes) {
  uint64_t value = 0;
  for (int i = 7; i >= 0; --i) value = value << 8 | uint8_t(bytes[i]);
  int64_t size = int64_t(value & ~(uint64_t(1) << 63));
  return value >> 63 ? -size : size;
}

// So many bytes that differ little from those of the old file, then so many new ones.
struct Step {
  size_t at;     // in the new file
  int64_t from;  // in the old one
  size_t changed, added;
};

}  // namespace

std::string BsPatch(std::string_view old, std::string_view patch) {
  constexpr size_t kHeader = 32;
  constexpr int64_t kMost = std::numeric_limits<int32_t>::max();  // of any bundle
  if (patch.size() < kHeader || !patch.starts_with("BSDIFF40")) Refuse();
  int64_t control = Number(&patch[8]), difference = Number(&patch[16]), size = Number(&patch[24]);
  int64_t packed = int64_t(patch.size() - kHeader);
  if (control < 0 || difference < 0 || size < 0 || size > kMost || packed > kMost || control > packed ||
      difference > packed - control)
    Refuse();
  patch.remove_prefix(kHeader);

  std::vector<Step> steps;
  Block numbers(patch.substr(0, size_t(control)));
  int64_t at = 0, from = 0;
  while (at < size) {
    char bytes[24];
    numbers.Read(bytes, sizeof bytes);
    int64_t changed = Number(bytes), added = Number(bytes + 8), skip = Number(bytes + 16);
    if (changed < 0 || added < 0 || changed > size - at || added > size - at - changed) Refuse();
    if (std::abs(skip) > kMost || std::abs(from) > kMost) Refuse();
    steps.push_back({size_t(at), from, size_t(changed), size_t(added)});
    at += changed + added;
    from += changed + skip;
  }

  std::string made(size_t(size), 0);
  auto add = std::async(std::launch::async, [&] {
    Block block(patch.substr(size_t(control + difference)));
    for (const Step& step : steps) block.Read(&made[step.at + step.changed], step.added);
  });
  Block block(patch.substr(size_t(control), size_t(difference)));
  for (const Step& step : steps) {
    char* to = &made[step.at];
    block.Read(to, step.changed);
    // Parts before the start and behind the end of the old file count as zeros.
    int64_t first = std::max<int64_t>(0, -step.from), last = std::min(int64_t(step.changed), int64_t(old.size()) - step.from);
    for (int64_t i = first; i < last; ++i) to[i] = char(to[i] + old[size_t(step.from + i)]);
  }
  add.get();
  return made;
}

}  // namespace SlgGame
