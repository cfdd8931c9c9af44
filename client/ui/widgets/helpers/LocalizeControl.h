#pragma once
#include "host/objects/Component.h"

namespace VkGUI {

enum class LanguageGroup : int32_t { Nothing = 0, Chinese = 1, ChineseTraditional = 2, Korean = 4, English = 8, Other = 1 << 24 };

// Shows its node only in some languages.
class LocalizeControl : public host::Component {
  DESCRIBE(LocalizeControl, host::Component)

 public:
  int64_t LanguageFlag = 0;  // a bit for each system language; from the 32nd on they share those of the first
  LanguageGroup languageGroup = LanguageGroup::Other;  // for the owner

  void OnLanguageChanged();
  void Fields(host::FieldList& f) override {
    f("LanguageFlag", LanguageFlag);
    f("languageGroup", languageGroup);
  }

 protected:
  void Awake() override;
  void OnDestroy() override;
  void OnCopied(const host::Copies& copies) override;

 private:
  bool hidden_ = false;  // by this
};

}  // namespace VkGUI
