#pragma once
// The fields of a component or data asset that a file sets and a clone copies. A class names them once:
//
//   void Fields(FieldList& f) override {
//     f("sprite", sprite_);
//     f("fillAmount", fillAmount_);
//   }
//
//   bool, numbers, std::string
//   enums                             3, or "Name" for enumerators from -1 to 62 of an `enum class`
//   Vec2/3/4, Rect, integer vectors   [1, 2, 3]; fewer leave the rest as it is
//   Color, Color32                    [1, 0.5, 0, 1] or "#ff8000"
//   Quat                              [x, y, z] in degrees, or its own [x, y, z, w]
//   matrices                          their numbers, column after column
//   Bounds                            { "center": [...], "extents": [...] }
//   AnimationCurve                    [[time, value, inTangent, outTangent], ...] by time; keys out of order are an error, and sorted
//   Ref<T>                            the name of a component, scene object or asset
//   a struct with Fields of its own   { ... }
//   std::vector, std::array           [ ... ]; a vector of numbers, vectors or matrices also as one Base64 text of its bytes
//   optional, unique_ptr, shared_ptr  the thing itself; empty where the file has null or nothing
//   a pointer to a described class    { "RegisteredClass": { ... } }: any that derives from it (its Fields is virtual)
//
// Fields that are not named here (handlers, caches) start anew in a clone.
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "host/base/AnimationCurve.h"
#include "host/base/Math.h"
#include "host/objects/Object.h"

namespace host {

namespace detail {
template <class T>
concept GlmValue = requires {
  typename T::value_type;
  T::length();
};
template <class T>
concept MadeOfFloats = std::is_same_v<T, float> || std::is_same_v<T, Color> || std::is_same_v<T, Rect> ||
                       std::is_same_v<T, AnimationCurve::Key> || (GlmValue<T> && std::is_same_v<typename T::value_type, float>);
template <class T>
concept Packable =
    MadeOfFloats<T> || GlmValue<T> || std::is_same_v<T, Color32> || (std::is_integral_v<T> && !std::is_same_v<T, bool>);

// The compiler's own list of enumerators: "... [Values = <(Kind)-1, Kind::First, Kind::Second, (Kind)2, ...>]".
inline constexpr int kFirstNamed = -1, kNamed = 64;
template <auto... Values>
const char* Spelled() {
  return __PRETTY_FUNCTION__;
}
template <class T, int... Index>
const char* Enumerators(std::integer_sequence<int, Index...>) {
  if constexpr (requires { T{0}; }) return Spelled<T(Index + kFirstNamed)...>();
  else return "";
}
}  // namespace detail

class FieldList {
 public:
  virtual ~FieldList() = default;

  template <class T>
  void operator()(const char* name, T& field) {
    if constexpr (std::is_enum_v<T>) {
      int64_t value = int64_t(field);
      Choice(name, value, sizeof(T), detail::Enumerators<T>(std::make_integer_sequence<int, detail::kNamed>()));
      field = T(value);
    } else if constexpr (std::is_same_v<T, bool>) {
      Bool(name, field);
    } else if constexpr (std::is_integral_v<T>) {
      int64_t value = int64_t(field);
      Whole(name, value, sizeof(T));
      field = T(value);
    } else if constexpr (std::is_same_v<T, double>) {
      Double(name, field);
    } else if constexpr (std::is_same_v<T, std::string>) {
      Text(name, field);
    } else if constexpr (std::is_same_v<T, Quat>) {
      Turn(name, field);
    } else if constexpr (detail::MadeOfFloats<T>) {
      Floats(name, reinterpret_cast<float*>(&field), sizeof(T) / sizeof(float));
    } else if constexpr (detail::GlmValue<T>) {
      Fixed(name, field, size_t(T::length()));
    } else if constexpr (std::is_same_v<T, Color32>) {
      Color color = ToColor(field);
      (*this)(name, color);
      field = ToColor32(color);
    } else if constexpr (std::is_same_v<T, Bounds>) {
      if (Enter(name)) {
        (*this)("center", field.center);
        (*this)("extents", field.extents);
        Leave();
      }
    } else if constexpr (std::is_same_v<T, AnimationCurve>) {
      (*this)(name, field.keys);
      if (!std::ranges::is_sorted(field.keys, {}, &T::Key::time)) {
        Complain(name, "has keys out of order");
        std::ranges::stable_sort(field.keys, {}, &T::Key::time);
      }
    } else if constexpr (requires { field.get(), field.Assigned(); }) {
      // Through the common base, since a file names things before their class is known here.
      using Pointed = std::remove_pointer_t<decltype(field.get())>;
      Object* thing = field.get();
      Thing(name, thing, TypeOf<Pointed>());
      field = dynamic_cast<Pointed*>(thing);
    } else if constexpr (requires { field.Fields(*this); }) {
      if (Enter(name)) {
        field.Fields(*this);
        Leave();
      }
    } else if constexpr (requires { field.reset(), *field; }) {
      Optional(name, field);
    } else if constexpr (requires { field.resize(0); }) {
      List(name, field);
    } else {
      Fixed(name, field, std::size(field));
    }
  }

 protected:
  // Readers leave the field as it is where the file has no such name. Items of a list have no name.
  virtual void Bool(const char* name, bool& value) = 0;
  virtual void Whole(const char* name, int64_t& value, size_t bytes) = 0;
  virtual void Choice(const char* name, int64_t& value, size_t bytes, const char* enumerators) { Whole(name, value, bytes); }
  virtual void Double(const char* name, double& value) = 0;
  virtual void Floats(const char* name, float* values, size_t count) = 0;
  virtual void Turn(const char* name, Quat& value) { Floats(name, &value.x, 4); }
  virtual void Text(const char* name, std::string& value) = 0;
  virtual void Thing(const char* name, Object*& value, const Type& type) = 0;
  // Comes before a field that may be absent; the field itself follows only where it is present.
  virtual void Presence(const char* name, bool& present) {}
  // True where the file holds the list as bytes, a whole number of items; then no list follows.
  virtual bool Packed(const char* name, std::string& bytes, size_t itemSize, bool floats) { return false; }
  // Each of these that gives true is ended by Leave.
  virtual bool Enter(const char* name) = 0;
  virtual bool EnterList(const char* name, size_t& count) = 0;
  virtual bool EnterClass(const char* name, const Type*& type, const Type& base) { return Enter(name); }
  virtual void Leave() = 0;
  virtual void Complain(const char* name, std::string_view problem) const {}

 private:
  template <class T>
  void Fixed(const char* name, T& field, size_t size) {
    size_t count = size;
    if (!EnterList(name, count)) return;
    if (count > size) Complain(name, "has too many items");
    else
      for (size_t i = 0; i < count; ++i) (*this)(nullptr, field[i]);
    Leave();
  }

  template <class T>
  void List(const char* name, T& field) {
    using Item = typename T::value_type;
    if constexpr (detail::Packable<Item>) {
      if (std::string bytes; Packed(name, bytes, sizeof(Item), detail::MadeOfFloats<Item>)) {
        field.resize(bytes.size() / sizeof(Item));
        if (!bytes.empty()) std::memcpy(static_cast<void*>(field.data()), bytes.data(), bytes.size());
        return;
      }
    }
    size_t count = field.size();
    if (!EnterList(name, count)) return;
    field.resize(count);
    for (auto&& item : field) {
      if constexpr (std::is_same_v<Item, bool>) {
        bool flag = item;
        Bool(nullptr, flag);
        item = flag;
      } else {
        (*this)(nullptr, item);
      }
    }
    Leave();
  }

  template <class T>
  void Optional(const char* name, T& field) {
    using Held = std::remove_reference_t<decltype(*field)>;
    bool present = bool(field);
    Presence(name, present);
    if (!present) return field.reset();
    if constexpr (requires { field.emplace(); }) {
      (*this)(name, field ? *field : field.emplace());
    } else if constexpr (requires { Held::StaticType(); }) {
      const Type* type = field ? &field->GetType() : nullptr;
      if (!EnterClass(name, type, TypeOf<Held>())) return;
      if (!field || &field->GetType() != type) field.reset(type->New<Held>());
      field->Fields(*this);
      Leave();
    } else {
      if (!field) field.reset(new Held());
      (*this)(name, *field);
    }
  }
};

}  // namespace host
