#pragma once
// The fields of a component that a template file sets and a clone copies. A component names them once:
//
//   void Fields(FieldList& f) override {
//     f("sprite", sprite_);
//     f("fillAmount", fillAmount_);
//   }
//
// Kinds: bool, whole numbers, float, enums, std::string, Vec2/3/4, Quat, Color, Rect, keys of curves, Ref<T> of components, scene
// objects and assets, structs that have Fields themselves, and vectors of all these. Fields that are not named here
// (handlers, caches) start anew in a clone.
#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "host/base/AnimationCurve.h"
#include "host/base/Math.h"
#include "host/objects/Object.h"

namespace host {

class FieldList {
 public:
  virtual ~FieldList() = default;

  template <class T>
  void operator()(const char* name, T& field) {
    if constexpr (std::is_enum_v<T>) {
      int64_t value = int64_t(field);
      Whole(name, value, sizeof(T));
      field = T(value);
    } else if constexpr (std::is_same_v<T, bool>) {
      Bool(name, field);
    } else if constexpr (std::is_integral_v<T>) {
      int64_t value = int64_t(field);
      Whole(name, value, sizeof(T));
      field = T(value);
    } else if constexpr (std::is_same_v<T, float>) {
      Floats(name, &field, 1);
    } else if constexpr (std::is_same_v<T, std::string>) {
      Text(name, field);
    } else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Vec4> ||
                         std::is_same_v<T, Quat> || std::is_same_v<T, Color> || std::is_same_v<T, Rect> ||
                         std::is_same_v<T, AnimationCurve::Key>) {
      Floats(name, reinterpret_cast<float*>(&field), sizeof(T) / sizeof(float));
    } else if constexpr (requires { field.get(); field.Assigned(); }) {
      // Through the common base, since a file names things before their class is known here.
      Object* thing = field.get();
      const Type& type = TypeOf<std::remove_pointer_t<decltype(field.get())>>();
      Thing(name, thing, type);
      using Pointed = std::remove_pointer_t<decltype(field.get())>;
      field = dynamic_cast<Pointed*>(thing);
    } else if constexpr (requires { field.Fields(*this); }) {
      if (!Enter(name)) return;
      field.Fields(*this);
      Leave();
    } else {
      size_t count = field.size();
      if (!EnterList(name, count)) return;
      field.resize(count);
      for (auto& item : field) (*this)(nullptr, item);
      Leave();
    }
  }

 protected:
  // Readers leave the field as it is where the file has no such name. Items of a list have no name.
  virtual void Bool(const char* name, bool& value) = 0;
  virtual void Whole(const char* name, int64_t& value, size_t bytes) = 0;
  virtual void Floats(const char* name, float* values, size_t count) = 0;
  virtual void Text(const char* name, std::string& value) = 0;
  virtual void Thing(const char* name, Object*& value, const Type& type) = 0;
  virtual bool Enter(const char* name) = 0;
  virtual bool EnterList(const char* name, size_t& count) = 0;
  virtual void Leave() = 0;
};

}  // namespace host
