#pragma once
// A command is taken from CommandCenter, filled, posted, and then forgotten. It holds copies of the lists that it is given.
#include <span>
#include <string>

#include "army/data/ArmyEnums.h"
#include "ecs/world/ReferencePool.h"

namespace ECS::Zarn {

class ICommand {
 public:
  virtual ~ICommand() = default;
  virtual std::string ToDebug() const = 0;
  virtual void Execute() = 0;
};

// About one army, building or head widget.
class ArmyCommandBase : public ICommand, public IReference {
 public:
  // The living ones, as they were when the command began.
  using Units = std::span<const Entity>;

  std::string ToDebug() const override { return {}; }
  // Throws: only the army queue knows the target.
  void Execute() override;
  void Execute(Entity army, Units units) { OnExecute(army, units); }
  void Clear() override {
    ObjectID = 0;
    Reset();
  }
  virtual void Reset() = 0;
  // One that makes its target runs without it.
  virtual bool IsCreation() const { return false; }

  int64_t ObjectID = 0;

 protected:
  virtual void OnExecute(Entity army, Units units) = 0;
};

// Copied over, not moved: the lists and texts of a pooled command keep their memory.
template <class T>
void RestoreDefaults(T& command) {
  static const T& fresh = *new T;
  command = fresh;
}

// A command's defaults are the initialisers of its members.
template <class T>
class ArmyCommand : public ArmyCommandBase {
 public:
  void Reset() override {
    int64_t id = ObjectID;
    RestoreDefaults(static_cast<T&>(*this));
    ObjectID = id;
  }
};

template <class T>
class PlainCommand : public ICommand, public IReference {
 public:
  void Clear() override { RestoreDefaults(static_cast<T&>(*this)); }
};

}  // namespace ECS::Zarn
