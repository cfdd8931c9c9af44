#pragma once
// Marks on the nodes of a template, for the tool that writes a screen's bindings.
#include "host/objects/GameObject.h"

class IIgnoreUICode {
 public:
  // The nodes that become no controls of their own.
  virtual std::vector<host::Transform*> IgnoreUI() const = 0;

 protected:
  ~IIgnoreUICode() = default;
};

namespace SlgGame {

// Names the control class of its node. The children are bound as usual.
class ExportCodeNameHasChild : public host::Component {
  DESCRIBE(ExportCodeNameHasChild, host::Component)

 public:
  std::string DefaultName = "GameUIComponent";
  const std::string& ExportClass() const { return DefaultName; }
  void Fields(host::FieldList& f) override { f("DefaultName", DefaultName); }
};

// The same for a control that minds its children itself.
class ExportCodeName : public host::Component, public IIgnoreUICode {
  DESCRIBE(ExportCodeName, host::Component)

 public:
  std::string DefaultName = "GameUIComponent";
  const std::string& ExportClass() const { return DefaultName; }
  std::vector<host::Transform*> IgnoreUI() const override { return gameObject()->GetComponentsInChildren<host::Transform>(true); }
  void Fields(host::FieldList& f) override { f("DefaultName", DefaultName); }
};

// Nothing of it is bound.
class DisableExportCode : public host::Component, public IIgnoreUICode {
  DESCRIBE(DisableExportCode, host::Component)

 public:
  std::vector<host::Transform*> IgnoreUI() const override;
};

}  // namespace SlgGame

// Says where a template is to be put in later.
class WaitAppendUIBindingTemlateTag : public host::Component {
  DESCRIBE(WaitAppendUIBindingTemlateTag, host::Component)

 public:
  Ref<host::Transform> Root;
  std::string UIPath;  // "Root:Panel:Node"
  bool NeedRecreatePath = false;
  std::string UIClassFullName;

  void Reset() { TakePath(nullptr); }
  void ReCreatePath(host::Transform* root);  // from there, where it lies above the node
  void Fields(host::FieldList& f) override;

 private:
  void TakePath(const host::Transform* root);
};

// Templates that were made for trying things out carry it.
class SGUITes : public host::Component {
  DESCRIBE(SGUITes, host::Component)
};
