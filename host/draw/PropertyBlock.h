#pragma once
// Values by name for shaders: of a material, of one renderer, or for all (Shader::Globals).
#include <span>
#include <string_view>
#include <vector>

#include "host/base/Math.h"
#include "host/base/Ref.h"

namespace host {

class Texture;

// The number of a property's name, above 0 and the same all through a run. Keep it where a value is set each frame.
struct PropertyId {
  int value = 0;
  constexpr PropertyId(int value) : value(value) {}
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  const std::string& Name() const;
  bool operator==(const PropertyId&) const = default;
};

class PropertyBlock {
 public:
  void SetFloat(PropertyId id, float value) { Set(id, &value, 1, 1); }
  void SetInt(PropertyId id, int value) { SetFloat(id, float(value)); }
  void SetVector(PropertyId id, const Vec4& value) { Set(id, &value.x, 4, 1); }
  void SetColor(PropertyId id, const Color& value) { Set(id, &value.r, 4, 1); }
  void SetMatrix(PropertyId id, const Mat4& value) { Set(id, &value[0].x, 16, 1); }
  void SetFloatArray(PropertyId id, std::span<const float> values) { Set(id, values.data(), 1, values.size()); }
  void SetVectorArray(PropertyId id, std::span<const Vec4> values) { Set(id, &values.data()->x, 4, values.size()); }
  // None given: white is drawn.
  void SetTexture(PropertyId id, Texture* texture);
  // How the texture of that name lies on the surface: shaders read both as NAME_ST.
  void SetTextureScale(PropertyId id, Vec2 scale);
  void SetTextureOffset(PropertyId id, Vec2 offset);

  // Zeros where there is no such value.
  float GetFloat(PropertyId id) const { return GetVector(id).x; }
  int GetInt(PropertyId id) const;
  Vec4 GetVector(PropertyId id) const;
  Color GetColor(PropertyId id) const;
  Texture* GetTexture(PropertyId id) const;
  Vec2 GetTextureScale(PropertyId id) const;
  Vec2 GetTextureOffset(PropertyId id) const;

  bool HasProperty(PropertyId id) const { return Find(id) != nullptr; }
  void Clear() {
    entries_.clear();
    floats_.clear();
    textures_.clear();
  }
  bool IsEmpty() const { return entries_.empty(); }

  // For drawing.
  struct Entry {
    int id;
    uint16_t floats;  // of one item; 0 for a texture
    uint32_t count, at, room;
  };
  const Entry* Find(PropertyId id) const;
  std::span<const Entry> Entries() const { return entries_; }
  const float* Floats(const Entry& entry) const { return &floats_[entry.at]; }
  Texture* TextureOf(const Entry& entry) const { return textures_[entry.at].get(); }
  // Takes over what this one lacks.
  void AddMissing(const PropertyBlock& other);

 private:
  void Set(PropertyId id, const float* values, size_t floats, size_t count);
  Entry& Place(PropertyId id);

  std::vector<Entry> entries_;  // by id
  std::vector<float> floats_;
  std::vector<Ref<Texture>> textures_;
};

// Switches by name, which choose the variant of a shader.
class Keywords {
 public:
  void EnableKeyword(PropertyId name) { Keyword(name, true); }
  void DisableKeyword(PropertyId name) { Keyword(name, false); }
  bool IsKeywordEnabled(PropertyId name) const;
  void Keyword(PropertyId name, bool enabled);

 private:
  std::vector<int> enabled_;
};

}  // namespace host
