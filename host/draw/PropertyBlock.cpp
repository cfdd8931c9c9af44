/*
 * Property names become small numbers shared by the whole process, and each block keeps its values
 * under those numbers in a list sorted by id, so a lookup is a binary search. An entry only says
 * where its data lie: numbers in one common float vector, textures in another. Setters go through
 * Place, which makes an entry where there is none, and getters through Find.
 */
#include "host/draw/PropertyBlock.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <unordered_map>

#include "host/base/Numbers.h"
#include "host/draw/Texture.h"

namespace host {
namespace {

struct Named {
  std::string name;
  // 0 can mean "not asked yet" because that number belongs to the first entry of the table, which
  // no lookup hands out.
  int scaleOffset = 0;  // the id of NAME_ST, once asked for
};
// The keys of the map are views into the strings of the deque. Appending to a deque moves no
// element, so the views stay valid; a vector would break them when it grows.
struct Names {
  std::deque<Named> all{{"", 0}};
  std::unordered_map<std::string_view, int> ids;
};
Names& TheNames() {
  static Names* names = new Names;
  return *names;
}

// The reference into the table outlives the making of the second name, since that only appends.
// "_MainTex" looks up "_MainTex_ST" once and then answers from the stored number.
PropertyId ScaleOffset(PropertyId id) {
  int& known = TheNames().all.at(size_t(id.value)).scaleOffset;
  if (!known) known = PropertyId(id.Name() + "_ST").value;
  return known;
}

}  // namespace

PropertyId::PropertyId(std::string_view name) {
  Names& names = TheNames();
  auto found = names.ids.find(name);
  if (found != names.ids.end()) {
    value = found->second;
    return;
  }
  value = int(names.all.size());
  names.all.push_back({std::string(name)});
  names.ids.emplace(names.all.back().name, value);
}
const std::string& PropertyId::Name() const { return TheNames().all.at(size_t(value)).name; }

const PropertyBlock::Entry* PropertyBlock::Find(PropertyId id) const {
  auto at =
      std::lower_bound(entries_.begin(), entries_.end(), id.value, [](const Entry& entry, int value) { return entry.id < value; });
  return at != entries_.end() && at->id == id.value ? &*at : nullptr;
}

PropertyBlock::Entry& PropertyBlock::Place(PropertyId id) {
  auto at =
      std::lower_bound(entries_.begin(), entries_.end(), id.value, [](const Entry& entry, int value) { return entry.id < value; });
  if (at == entries_.end() || at->id != id.value) at = entries_.insert(at, Entry{id.value, 0, 0, 0, 0});
  return *at;
}

// Values that fit overwrite the old ones in place; larger ones move to the end, and the old room
// lies idle until Clear. Two vectors take 8 floats, three then move to a new room of 12, and one
// vector later uses 4 of those. An entry that held a texture also needs new room, as its place
// counts textures.
void PropertyBlock::Set(PropertyId id, const float* values, size_t floats, size_t count) {
  Entry& entry = Place(id);
  size_t size = floats * count;
  if (!entry.floats || entry.room < size) {
    entry.at = uint32_t(floats_.size());
    entry.room = uint32_t(size);
    floats_.resize(floats_.size() + size);
  }
  entry.floats = uint16_t(floats);
  entry.count = uint32_t(count);
  if (size) std::memcpy(&floats_[entry.at], values, size * sizeof(float));
}

void PropertyBlock::SetTexture(PropertyId id, Texture* texture) {
  Entry& entry = Place(id);
  // Either the entry held numbers, or Place just made it with a count of 0. A count of 1 marks a
  // texture slot that can be reused.
  if (entry.floats || !entry.count) {
    entry = {id.value, 0, 1, uint32_t(textures_.size()), 0};
    textures_.emplace_back();
  }
  textures_[entry.at] = texture;
}

// Scale and offset share one vector, so the other half is read first and written back: scale (2,
// 2) with offset (0.5, 0) is kept as (2, 2, 0.5, 0).
void PropertyBlock::SetTextureScale(PropertyId id, Vec2 scale) {
  Vec2 offset = GetTextureOffset(id);
  SetVector(ScaleOffset(id), {scale, offset});
}
void PropertyBlock::SetTextureOffset(PropertyId id, Vec2 offset) {
  Vec2 scale = GetTextureScale(id);
  SetVector(ScaleOffset(id), {scale, offset});
}
Vec2 PropertyBlock::GetTextureScale(PropertyId id) const {
  const Entry* entry = Find(ScaleOffset(id));
  return entry ? Vec2(GetVector(entry->id)) : Vec2(1);
}
Vec2 PropertyBlock::GetTextureOffset(PropertyId id) const {
  Vec4 value = GetVector(ScaleOffset(id));
  return {value.z, value.w};
}

int PropertyBlock::GetInt(PropertyId id) const { return Truncate(GetFloat(id)); }

// At most four floats are copied: a single float fills x alone, a longer value gives its
// beginning, and a texture gives zeros.
Vec4 PropertyBlock::GetVector(PropertyId id) const {
  Vec4 value(0);
  const Entry* entry = Find(id);
  if (entry && entry->floats && entry->count)
    std::memcpy(&value.x, Floats(*entry), std::min<size_t>(entry->floats, 4) * sizeof(float));
  return value;
}
Color PropertyBlock::GetColor(PropertyId id) const {
  Vec4 value = GetVector(id);
  return {value.x, value.y, value.z, value.w};
}
Texture* PropertyBlock::GetTexture(PropertyId id) const {
  const Entry* entry = Find(id);
  return entry && !entry->floats ? TextureOf(*entry) : nullptr;
}

// Values already here win. Entries can't be copied as they are, because their places count within
// the other block's vectors.
void PropertyBlock::AddMissing(const PropertyBlock& other) {
  for (const Entry& entry : other.entries_) {
    if (Find(entry.id)) continue;
    if (entry.floats) Set(entry.id, other.Floats(entry), entry.floats, entry.count);
    else SetTexture(entry.id, other.TextureOf(entry));
  }
}

bool Keywords::IsKeywordEnabled(PropertyId name) const { return std::binary_search(enabled_.begin(), enabled_.end(), name.value); }
// The place found is also where a new number must go, which keeps the list sorted and free of
// duplicates for the binary search.
void Keywords::Keyword(PropertyId name, bool enabled) {
  auto at = std::lower_bound(enabled_.begin(), enabled_.end(), name.value);
  bool is = at != enabled_.end() && *at == name.value;
  if (enabled && !is) enabled_.insert(at, name.value);
  if (!enabled && is) enabled_.erase(at);
}

}  // namespace host
