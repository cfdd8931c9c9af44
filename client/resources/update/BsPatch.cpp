#include "resources/update/BsPatch.h"

#include <bzlib.h>

#include <future>
#include <limits>
#include <optional>
#include <stdexcept>

namespace SlgGame {
namespace {

constexpr int64_t kMost = std::numeric_limits<int32_t>::max();  // of any bundle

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

// Read anew by each who needs them: a list of them could take more memory than the file that they make.
class Steps {
 public:
  Steps(std::string_view packed, int64_t size) : numbers_(packed), size_(size) {}

  std::optional<Step> Next() {
    if (at_ >= size_) return {};
    char bytes[24];
    numbers_.Read(bytes, sizeof bytes);
    const int64_t changed = Number(bytes), added = Number(bytes + 8), skip = Number(bytes + 16);
    // Some steps only move on in the old file. Each of them packed to nearly nothing, a small patch could hold billions.
    if (changed == 0 && added == 0 && ++empty_ > size_) Refuse();
    if (changed < 0 || added < 0 || changed > size_ - at_ || added > size_ - at_ - changed) Refuse();
    if (std::abs(skip) > kMost || std::abs(from_) > kMost) Refuse();
    const Step step{size_t(at_), from_, size_t(changed), size_t(added)};
    at_ += changed + added;
    from_ += changed + skip;
    return step;
  }

 private:
  Block numbers_;
  const int64_t size_;
  int64_t at_ = 0, from_ = 0, empty_ = 0;
};

// New content is hardly ever packed tighter, but what is repeated or empty is.
int64_t Longest(size_t old, size_t patch) {
  constexpr int64_t kAlways = 64 << 20;
  return std::min(kMost, kAlways + 2 * int64_t(old) + 8 * int64_t(patch));
}

}  // namespace

std::string BsPatch(std::string_view old, std::string_view patch) {
  constexpr size_t kHeader = 32;
  if (patch.size() < kHeader || !patch.starts_with("BSDIFF40")) Refuse();
  const int64_t control = Number(&patch[8]), difference = Number(&patch[16]), size = Number(&patch[24]);
  const int64_t packed = int64_t(patch.size() - kHeader);
  if (control < 0 || difference < 0 || packed > kMost || control > packed || difference > packed - control) Refuse();
  if (size < 0 || size > Longest(old.size(), patch.size())) Refuse();
  patch.remove_prefix(kHeader);
  const std::string_view steps = patch.substr(0, size_t(control));

  std::string made(size_t(size), 0);
  auto add = std::async(std::launch::async, [&] {
    Block block(patch.substr(size_t(control + difference)));
    Steps all(steps, size);
    while (auto step = all.Next()) block.Read(&made[step->at + step->changed], step->added);
  });
  Block block(patch.substr(size_t(control), size_t(difference)));
  Steps all(steps, size);
  while (auto step = all.Next()) {
    char* to = &made[step->at];
    block.Read(to, step->changed);
    // Parts before the start and behind the end of the old file count as zeros.
    const int64_t first = std::max<int64_t>(0, -step->from);
    const int64_t last = std::min(int64_t(step->changed), int64_t(old.size()) - step->from);
    for (int64_t i = first; i < last; ++i) to[i] = char(to[i] + old[size_t(step->from + i)]);
  }
  add.get();
  return made;
}

}  // namespace SlgGame
