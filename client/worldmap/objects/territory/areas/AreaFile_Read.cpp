/*
 * Turns the bytes into a flat table of nodes by id, then walks it from the root to build the grid
 * of rows and runs. The constructor checks the header and consumes records until End, keeping
 * class layouts and 32-bit values. Grid then follows the ids through Find, Object, Field and
 * Items, which check that each target exists and has the expected class and member types. Names
 * and layouts are views into the caller's bytes, so a Graph mustn't outlive them; Read keeps it
 * within one expression.
 */
#include <cstring>
#include <deque>

#include "worldmap/objects/territory/areas/AreaFile.h"

namespace Ostrel::AreaFile {

namespace {

void Require(bool holds, const char* fault) {
  if (!holds) throw std::runtime_error(fault);
}

// Reads the whole graph first, since references may point ahead. It keeps a few words for each record that it has really
// read, and nothing for a length that is only claimed.
class Graph {
 public:
  explicit Graph(std::string_view bytes) : rest_(bytes) {
    Require(Take<Record>() == Record::Header, "no header");
    root_ = Take<int32_t>();
    Take<int32_t>();
    // The operands run left to right, so major version 1 is read before minor version 0.
    Require(Take<int32_t>() == 1 && Take<int32_t>() == 0, "another version of the format");
    for (Record record; (record = NextRecord()) != Record::End;) ReadObject(record, 0);
  }

  TileVerticalSaveBase Grid() const {
    const Node& root = Object(root_, kGridClass);
    TileVerticalSaveBase grid{.XTileSize = Field<float>(root, "XTileSize", Primitive::Single),
                              .ZTileSize = Field<float>(root, "ZTileSize", Primitive::Single),
                              .XmapLength = Field<int32_t>(root, "XmapLength", Primitive::Int32),
                              .ZmapLength = Field<int32_t>(root, "ZmapLength", Primitive::Int32)};
    // Positions are divided by these sizes, so zero, negative, infinite and NaN values are refused
    // here.
    for (float size : {grid.XTileSize, grid.ZTileSize}) Require(std::isfinite(size) && size > 0, "tiles have no size");
    for (int32_t rowId : Items(root, "listRowBase")) {
      auto& runs = grid.listRowBase.emplace_back().listSaveBase;
      for (int32_t runId : Items(Object(rowId, kRowClass), "listSaveBase")) {
        auto field = [&, &run = Object(runId, kRunClass)](const char* name) { return Field<int16_t>(run, name, Primitive::Int16); };
        runs.push_back({field("BeginIndex"), field("count"), field("AreaID")});
        // Without negative counts the running sum along a row never falls, and MapTileManage looks
        // for the first sum beyond an index.
        Require(runs.back().count >= 0, "a run of less than no tiles");
      }
    }
    return grid;
  }

 private:
  // kDeepest bounds the recursion between ReadObject and ReadValue. Files from Write stay at depth
  // 0, since their objects hold references instead of nested objects.
  static constexpr int kDeepest = 16, kMostMembers = 16;
  static constexpr int32_t kNull = 0;

  struct Layout {
    std::string_view name;
    std::vector<std::pair<std::string_view, Primitive>> members;  // None: an object
  };
  struct Node {
    const Layout* layout = nullptr;  // none for an array
    std::vector<int32_t> values;     // bits of a number, or an id. An array ends at its first gap
  };

  // The new rest is cut before exchange hands back the old one, whose first bytes are the result.
  // With 10 bytes left, Take(4) leaves 6, while Take(11) throws and moves nothing.
  std::string_view Take(size_t size) {
    Require(size <= rest_.size(), "it ends too early");
    return std::exchange(rest_, rest_.substr(size)).substr(0, size);
  }
  // Copies, since the bytes may lie unaligned, and takes them in the machine's own order, which
  // must be little-endian like the format. An enum read this way may hold a value without a name,
  // so callers compare it with those they accept.
  template <class T>
  T Take() {
    T value;
    std::memcpy(&value, Take(sizeof value).data(), sizeof value);
    return value;
  }
  // The length comes in groups of 7 bits, lowest first, and a set top bit means that another
  // follows. Bytes AC 02 give 0x2C + (2 << 7) = 300. Five bytes are the most.
  std::string_view Text() {
    size_t size = 0;
    for (int shift = 0; shift < 35; shift += 7) {
      auto byte = Take<uint8_t>();
      size |= size_t(byte & 0x7F) << shift;
      if (byte < 0x80) return Take(size);
    }
    throw std::runtime_error("a text's length has no end");
  }
  Record NextRecord() {
    Record record;
    while ((record = Take<Record>()) == Record::Library) {
      Take<int32_t>();
      Text();
    }
    return record;
  }

  // One of ours, or a list or an array of one.
  std::string_view ClassName() {
    // A list's name is cut at the first comma or bracket, then loses its prefix, which leaves the
    // element's class. The full name is returned, because Object tells a list from its element by
    // it.
    std::string_view name = Text(), element = name;
    if (element.starts_with(kListClass)) element = element.substr(0, element.find_first_of(",]")).substr(kListClass.size());
    else if (element.ends_with("[]")) element.remove_suffix(2);
    Require(element == kGridClass || element == kRowClass || element == kRunClass, "it names a foreign class");
    return name;
  }
  // What follows depends on the kind: a number has a type byte, a system class its name, one of
  // ours its name and a library id. None tells the caller to expect an object.
  Primitive TypeDetails(Member member) {
    if (member == Member::Primitive) {
      auto type = Take<Primitive>();
      Require(type == Primitive::Int16 || type == Primitive::Int32 || type == Primitive::Single, "a foreign kind of number");
      return type;
    }
    Require(member == Member::Class || member == Member::SystemClass, "a foreign kind of member");
    ClassName();
    if (member == Member::Class) Take<int32_t>();
    return Primitive::None;
  }
  const Layout& ReadLayout(Record record) {
    // Nodes keep pointers to layouts, and a deque doesn't move its elements when it grows at the
    // end.
    Layout& layout = layouts_.emplace_back(Layout{.name = ClassName()});
    auto count = Take<int32_t>();
    Require(count >= 0 && count <= kMostMembers, "too many members");
    for (int i = 0; i < count; ++i) layout.members.emplace_back(Text(), Primitive::None);
    // All the kinds stand together before the first detail, so they are taken as one block, and
    // TypeDetails then reads on behind it.
    for (size_t i = 0; char member : Take(size_t(count))) layout.members[i++].second = TypeDetails(Member(member));
    if (record == Record::Class) Take<int32_t>();
    return layout;
  }

  // Null becomes 0 and a reference gives its id unchecked, since its target may not have been read
  // yet. An object in place is read one level deeper and gives its own id.
  int32_t ReadValue(Record record, int depth) {
    return record == Record::Null ? kNull : record == Record::Reference ? Take<int32_t>() : ReadObject(record, depth + 1);
  }
  int32_t ReadObject(Record record, int depth) {
    Require(depth < kDeepest, "it is nested too deeply");
    auto id = Take<int32_t>();
    // The node is entered before its members are read. The reference to it survives nested
    // insertions, because unordered_map doesn't move its elements when it rehashes.
    auto [entry, isNew] = nodes_.try_emplace(id);
    Require(isNew && id != kNull, "an id is used twice");
    Node& node = entry->second;
    if (record == Record::Array) {
      ReadArray(node, depth);
      return id;
    }

    Require(record == Record::ClassWithId || record == Record::Class || record == Record::SystemClass, "a foreign kind of record");
    // An object that names itself or an array here finds no layout, and the next check refuses it.
    node.layout = record == Record::ClassWithId ? Find(Take<int32_t>()).layout : &ReadLayout(record);
    Require(node.layout, "an object takes after something that is none");
    // Values must be taken in the order of the layout. A Single is kept as its raw bits, which
    // Field turns back into a float.
    for (auto [name, type] : node.layout->members)
      node.values.push_back(type == Primitive::None    ? ReadValue(NextRecord(), depth)
                            : type == Primitive::Int16 ? Take<int16_t>()
                                                       : Take<int32_t>());
    return id;
  }
  void ReadArray(Node& node, int depth) {
    Require(Take<uint8_t>() == 0 && Take<int32_t>() == 1, "an array of several dimensions");
    // 64 bits, so that a large count of nulls can take it below zero without overflow. Length 4
    // with one item and then 5 nulls gives 4, 3, -2, and the final check throws. A negative length
    // fails there too.
    int64_t left = Take<int32_t>();
    Require(TypeDetails(Take<Member>()) == Primitive::None, "an array of numbers");
    for (bool gap = false; left > 0;) {
      Record record = NextRecord();
      if (record == Record::FewNulls || record == Record::ManyNulls) {
        left -= record == Record::FewNulls ? Take<uint8_t>() : Take<uint32_t>();
        gap = true;
        continue;
      }
      int32_t id = ReadValue(record, depth);
      // After the first null, ids are still read but no longer kept: 7, null, 9 leaves just 7.
      // Nulls in the unused tail of a list do no harm, while a _size that reaches past a gap is
      // refused in Items.
      if (!(gap |= id == kNull)) node.values.push_back(id);
      --left;
    }
    Require(left == 0, "an array's length is wrong");
  }

  const Node& Find(int32_t id) const {
    auto found = nodes_.find(id);
    Require(found != nodes_.end(), "a reference leads nowhere");
    return found->second;
  }
  // kListClass matches as a prefix, so it accepts a list of any element let through by ClassName.
  // Other names must match in full.
  const Node& Object(int32_t id, std::string_view className) const {
    const Node& node = Find(id);
    Require(node.layout && (className == kListClass ? node.layout->name.starts_with(className) : node.layout->name == className),
            "an object of the wrong class");
    return node;
  }
  template <class T>
  static T Field(const Node& node, std::string_view name, Primitive type) {
    const auto& members = node.layout->members;
    // Name and type must both match, so a number can't be taken for an id. Members may stand in
    // any order.
    auto found = std::ranges::find(members, std::pair(name, type));
    Require(found != members.end(), "a member is missing");
    int32_t value = node.values[size_t(found - members.begin())];
    if constexpr (std::is_same_v<T, float>) return std::bit_cast<float>(value);
    else return T(value);
  }
  std::span<const int32_t> Items(const Node& owner, std::string_view name) const {
    const Node& list = Object(Field<int32_t>(owner, name, Primitive::None), kListClass);
    const Node& array = Find(Field<int32_t>(list, "_items", Primitive::None));
    // A negative _size becomes a huge size_t and fails the comparison below. A null list or array
    // has already failed in Find, as no node is kept under id 0.
    auto size = size_t(Field<int32_t>(list, "_size", Primitive::Int32));
    Require(!array.layout && size <= array.values.size(), "a list has fewer items than it says");
    Require(size <= MapTileManage::kMostRows, "the grid is too large");
    return {array.values.data(), size};
  }

  std::string_view rest_;
  int32_t root_ = kNull;
  std::deque<Layout> layouts_;
  std::unordered_map<int32_t, Node> nodes_;
};

}  // namespace

TileVerticalSaveBase Read(std::string_view bytes) { return Graph(bytes).Grid(); }

}  // namespace Ostrel::AreaFile
