/*
 * Packs values into a byte vector and takes them out of a span again. Reading goes through Take,
 * which checks the mode and the end and then shortens data_ from the front, so data_ is both the
 * cursor and the remaining length. ToBytes must come before Close, which drops the bytes of both
 * sides.
 */
#include "util/codecs/BytesBuffer.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "util/math/MathUtil.h"

static_assert(std::endian::native == std::endian::little, "values are copied as they lie in memory");

namespace Utils {

void BytesBuffer::Need(Mode mode) const {
  if (mode_ != mode)
    throw std::logic_error(mode == Mode::Write ? "BytesBuffer: not open for writing" : "BytesBuffer: not open for reading");
}

size_t BytesBuffer::Within(int len, size_t size) {
  if (len < 0 || size_t(len) > size) throw std::invalid_argument("BytesBuffer: wrong number of bytes");
  return size_t(len);
}

const uint8_t* BytesBuffer::Take(size_t size) {
  Need(Mode::Read);
  // Checked before data_ moves, so a value that doesn't fit consumes nothing.
  if (size > data_.size()) throw std::out_of_range("BytesBuffer: end of data");
  const uint8_t* bytes = data_.data();
  data_ = data_.subspan(size);
  return bytes;
}

void BytesBuffer::WriteBytes(std::span<const uint8_t> bytes) {
  // WriteInt also checks the mode, so the insert below needs no check of its own.
  WriteInt(int32_t(bytes.size()));
  written_.insert(written_.end(), bytes.begin(), bytes.end());
}

std::vector<uint8_t> BytesBuffer::ReadBytes(int len) {
  Need(Mode::Read);
  if (len < 0) throw std::invalid_argument("BytesBuffer: wrong number of bytes");
  // Cuts the length down to what is left, so a wrong prefix can't ask for more memory than the
  // data takes.
  size_t size = std::min(size_t(len), data_.size());
  const uint8_t* bytes = Take(size);
  return {bytes, bytes + size};
}

void BytesBuffer::WriteMiniString(std::string_view text) {
  // Counts bytes, not characters, as the length has to fit into the one byte in front.
  if (text.size() > 255) throw std::length_error("BytesBuffer.WriteMiniString: more than 255 bytes");
  WriteByte(uint8_t(text.size()));
  written_.insert(written_.end(), text.begin(), text.end());
}

std::string BytesBuffer::ReadMiniString() {
  auto bytes = ReadBytes(ReadByte());
  return {bytes.begin(), bytes.end()};
}

// Two flags a component: it is 0 (1), it is 1 (2).
void BytesBuffer::WriteVector3(const host::Vec3& vector, bool compress01) {
  int flags = 0;
  for (int i = 0; compress01 && i < 3; ++i) {
    // (0, 1, 0.5) gives 1 | 2 << 2 = 9, then one float: 5 bytes instead of 12. What FloatEqual
    // takes for 0 or 1 comes back as exactly that.
    if (MathUtil::FloatEqual(vector[i], 0)) flags |= 1 << (2 * i);
    else if (MathUtil::FloatEqual(vector[i], 1)) flags |= 2 << (2 * i);
  }
  if (compress01) WriteByte(uint8_t(flags));
  for (int i = 0; i < 3; ++i)
    if (!(flags >> (2 * i) & 3)) WriteFloat(vector[i]);
}

host::Vec3 BytesBuffer::ReadVector3(bool compress01) {
  int flags = compress01 ? ReadByte() : 0;
  host::Vec3 vector;
  for (int i = 0; i < 3; ++i) {
    int flag = flags >> (2 * i) & 3;
    if (flag == 0) vector[i] = ReadFloat();
    else vector[i] = flag & 1 ? 0 : 1;
  }
  return vector;
}

void BytesBuffer::WriteColor(const host::Color& color) { WriteVector3({color.r, color.g, color.b}, false); }
host::Color BytesBuffer::ReadColor() {
  host::Vec3 color = ReadVector3(false);
  return {color.r, color.g, color.b, 1};
}

void BytesBuffer::WriteRect(const host::Rect& rect) {
  for (float value : {rect.x, rect.y, rect.width, rect.height}) WriteFloat(value);
}
// Braces evaluate from left to right, so the reads follow the order of WriteRect; function
// arguments would have no such order.
host::Rect BytesBuffer::ReadRect() { return {ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat()}; }

std::vector<uint8_t> BytesBuffer::ToBytes() const {
  Need(Mode::Write);
  return written_;
}

void BytesBuffer::Close() {
  mode_ = Mode::Closed;
  written_ = {};
  data_ = {};
}

}  // namespace Utils
