/*
 * Describes prepared commands as nested data: a PreEditGMBatchDatas refers to batches, while a
 * batch holds its commands, and they their parameters, by value. At each level Fields passes the
 * members to a field list under fixed string names.
 */
#pragma once
// Lists of GM commands that testers have prepared.
#include "host/objects/DataAsset.h"
#include "host/objects/Fields.h"

namespace SlgGame {

struct PreEditGMPara {
  std::string key, value;
  // A plain struct, so Fields overrides nothing here, unlike in the assets.
  void Fields(host::FieldList& f) {
    f("key", key);
    f("value", value);
  }
};

struct PreEditGMs {
  std::string cmd;
  std::vector<PreEditGMPara> paraList;
  void Fields(host::FieldList& f) {
    f("cmd", cmd);
    f("paraList", paraList);
  }
};

class PreEditGMBatch : public host::DataAsset {
  DESCRIBE(PreEditGMBatch, host::DataAsset)

 public:
  std::string name, comment, hotkey;
  std::vector<PreEditGMs> cmdList;

  std::string ToString() const;
  void Fields(host::FieldList& f) override {
    f("name", name);
    f("comment", comment);
    f("hotkey", hotkey);
    f("cmdList", cmdList);
  }
};

class PreEditGMBatchDatas : public host::DataAsset {
  DESCRIBE(PreEditGMBatchDatas, host::DataAsset)

 public:
  std::vector<Ref<PreEditGMBatch>> gmBatchList;
  void Fields(host::FieldList& f) override { f("gmBatchList", gmBatchList); }
};

}  // namespace SlgGame
