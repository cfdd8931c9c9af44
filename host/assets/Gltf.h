#pragma once
// Checked reading of a parsed glTF file. Used by the model reader alone. Their x points left, ours right.
#include <cstring>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "host/assets/ModelReader.h"
#include "host/libraries/TinyGltf.h"

namespace host::gltf {

struct Broken : std::runtime_error {
  using std::runtime_error::runtime_error;
};

template <class T>
const T& At(const std::vector<T>& list, int index, const char* what) {
  if (index < 0 || size_t(index) >= list.size()) throw Broken(std::string("there is no such ") + what);
  return list[size_t(index)];
}

template <class T>
T ReadAs(const uint8_t* from) {
  T value;
  std::memcpy(&value, from, sizeof value);
  return value;
}

// Calls each(item, component, value) for every number; whole ones as they are, or as parts of 1 where asked.
template <class Each>
size_t ForNumbers(const tinygltf::Model& file, int index, int components, bool normalized, Each each) {
  auto& accessor = At(file.accessors, index, "accessor");
  auto& view = At(file.bufferViews, accessor.bufferView, "buffer view");
  auto& data = At(file.buffers, view.buffer, "buffer").data;
  int size = tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
  int count = tinygltf::GetNumComponentsInType(uint32_t(accessor.type));
  int stride = accessor.ByteStride(view);
  size_t start = view.byteOffset + accessor.byteOffset;
  if (size < 1 || count < components || stride < size * count || accessor.sparse.isSparse)
    throw Broken("an accessor of a kind that we don't read");
  if (start > data.size() || accessor.count > (data.size() - start + size_t(stride - size * count)) / size_t(stride))
    throw Broken("data is missing");
  for (size_t i = 0; i < accessor.count; ++i) {
    const uint8_t* item = data.data() + start + i * size_t(stride);
    for (int c = 0; c < components; ++c) {
      const uint8_t* at = item + c * size;
      switch (accessor.componentType) {
        case TINYGLTF_COMPONENT_TYPE_FLOAT:
          if (!std::isfinite(ReadAs<float>(at))) throw Broken("it holds something that is no number");
          each(i, c, double(ReadAs<float>(at)));
          break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: each(i, c, normalized ? *at / 255.0 : double(*at)); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: each(i, c, ReadAs<uint16_t>(at) / (normalized ? 65535.0 : 1.0)); break;
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: each(i, c, double(ReadAs<uint32_t>(at))); break;
        default: throw Broken("numbers of a kind that we don't read");
      }
    }
  }
  return accessor.count;
}

// A place in the other space, both ways.
inline Mat4 Mirrored(Mat4 place) {
  for (int i = 0; i < 4; ++i) {
    place[0][i] = -place[0][i];
    place[i][0] = -place[i][0];
  }
  return place;
}

// The motions of a file. `nodes` tells where each of its nodes is among the model's, or -1.
std::vector<ModelTakes::Take> ReadTakes(const tinygltf::Model& file, const Model& model, const std::vector<int>& nodes);

}  // namespace host::gltf
