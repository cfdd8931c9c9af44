#pragma once
// Count the text of an object from one number to another. A new count ends the one that runs; while the object is inactive,
// or from when it gets so, the target shows.
#include <optional>

#include "host/base/Action.h"
#include "host/objects/Component.h"

namespace host {
class TextGraphic;
}

class NumberRollerBase : public host::Component {
  DESCRIBE(NumberRollerBase, host::Component)

 public:
  using CallBack = Func<void, int64_t>;  // hears of each number that is shown
  static constexpr float LIMIT_MIN_INTERVAL = 0.04f;

  // By `addVal` every `interval` seconds. The first number itself isn't shown.
  void RollingNumber(host::GameObject* object, int64_t fromVal, int64_t toVal, float interval, int64_t addVal,
                     CallBack callBack = {});
  void updateValue(int64_t value);

 protected:
  virtual host::TextGraphic* TextOf(host::GameObject& object) const = 0;
  // False where the object has no such text.
  bool Prepare(host::GameObject* object, int64_t fromVal, int64_t toVal, CallBack callBack);
  void Run(host::Routine roll);
  host::Routine RollInSteps(float interval, int64_t addVal);
  void Arrive();
  void OnDisable() override;
  void OnCopied(const host::Copies& copies) override;

  std::optional<int64_t> fromVal_;  // what is shown
  int64_t toVal_ = INT64_MAX;
  int count_ = 0;  // a handler may start the next one in the middle of a step

 private:
  Ref<host::TextGraphic> txt_;
  CallBack callBack_;
  host::RoutineHandle roll_;
  bool rolls_ = false, tells_ = false;  // tells the handler of a number
};

// Of a plain text, in even steps.
class NumberRoller : public NumberRollerBase {
  DESCRIBE(NumberRoller, NumberRollerBase)

 public:
  // With `bContinue` it goes on from the number that is shown.
  void RollingNumberInTime(host::GameObject* object, int64_t fromVal, int64_t toVal, float allTime, bool bContinue,
                           CallBack callBack = {});

 protected:
  host::TextGraphic* TextOf(host::GameObject& object) const override;
};

// Of a text mesh: quickly at first, and at its target when the real time is up.
class NumberRollerTextMesh : public NumberRollerBase {
  DESCRIBE(NumberRollerTextMesh, NumberRollerBase)

 public:
  void RollingNumberInTime(host::GameObject* object, int64_t fromVal, int64_t toVal, float allTime, bool bContinue,
                           CallBack callBack = {});

 protected:
  host::TextGraphic* TextOf(host::GameObject& object) const override;

 private:
  host::Routine RollByTime(float totalTime);
};
