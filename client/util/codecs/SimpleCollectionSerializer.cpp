#include "util/codecs/SimpleCollectionSerializer.h"

#include "host/base/Log.h"
#include "util/Logger.h"

namespace Tessaly::Utils {

int SimpleCollectionSerializer::ReadSize(Bytes bytes, int& offset) {
  int count = Read<int32_t>(bytes, offset);
  // Every value takes a byte at least, so a broken count never asks for more memory than the cell can fill.
  if (count < 0 || size_t(count) > bytes.size() - size_t(offset)) ThrowShort();
  return count;
}

void SimpleCollectionSerializer::ThrowShort() { throw std::out_of_range("A value runs past the end of the cell."); }

void SimpleCollectionSerializer::LogException() { Logger::Error(host::ExceptionText()); }

}  // namespace Tessaly::Utils
