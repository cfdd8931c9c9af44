#pragma once
#include "host/objects/Component.h"

// Its children are clouds. They show from far above, and stay over the place that is looked at.
class CSBigMapCloud : public host::Component {
  DESCRIBE(CSBigMapCloud, host::Component)

 public:
  float Height = 0;

  void Show(bool show);
  void Fields(host::FieldList& f) override {
    f("Height", Height);
    f("isShow", _isShow);  // as its children
  }

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Update() override;
  void OnDisable() override { Show(false); }

 private:
  bool _isShow = true;
};
