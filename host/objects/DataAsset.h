#pragma once
#include "host/objects/Fields.h"
#include "host/objects/Object.h"

namespace host {

// Base of the game's profiles: records that are written as files and loaded by name.
//
//   class ZoomProfile : public DataAsset {
//     DESCRIBE(ZoomProfile, DataAsset)
//    public:
//     float speed = 0.1f;
//     void Fields(FieldList& f) override { f("speed", speed); }
//   };
//   REGISTER(ZoomProfile);
//
// Its file: { "ZoomProfile": { "speed": 0.2 } }. What the file leaves out keeps its value.
class DataAsset : public Object {
  DESCRIBE(DataAsset, Object)

 public:
  virtual void Fields(FieldList&) {}
  // Called once its fields are read. What is wrong with them, where that makes the asset useless: it is then refused.
  virtual std::string Loaded() { return {}; }
  // Whether one wrong field is enough to refuse it.
  virtual bool Strict() const { return false; }
};

}  // namespace host
