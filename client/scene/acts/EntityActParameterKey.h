#pragma once
#include "host/base/Math.h"
#include "host/base/Type.h"

namespace Velkin::Entities::Act {

enum class EntityActParameterType : int32_t { Unknown, Integer, Float, Vector, Vector4, Boolean, String };

// A value that a step class lets its callers set on a run.
class EntityActParameterKey {
  using enum EntityActParameterType;

 public:
  // Only the low 16 bits of the index tell the keys of one class apart.
  EntityActParameterKey(int index, EntityActParameterType pt, const Type& type) : index(index), type(type), pt(pt) {}

  // Asks the scene, the first time.
  int ParameterKey() const;
  EntityActParameterType ParameterType() const { return pt; }
  bool IsInt() const { return pt == Integer; }
  bool IsFloat() const { return pt == Float; }
  bool IsVector() const { return pt == Vector; }
  bool IsVector4() const { return pt == Vector4; }
  bool IsBoolean() const { return pt == Boolean; }
  bool IsString() const { return pt == String; }

 private:
  int index;
  const Type& type;
  EntityActParameterType pt;
  mutable int hash = -1;
};

struct EntityActParameterValue {
  int ParameterKey = 0;
  int IntValue = 0;
  float FloatValue = 0;
  host::Vec3 VectorValue{0};
  host::Vec4 Vector4Value{0};
  bool BooleanValue = false;
  std::string StringValue;
};

}  // namespace Velkin::Entities::Act
