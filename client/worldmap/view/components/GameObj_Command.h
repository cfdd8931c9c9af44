#pragma once
#include "worldmap/scene/pools/ObjectPool.h"

namespace Velkin::BigSceneFx::View {

class IGameObj;

// Something that is done to a visual when it enters or leaves a state.
class IGameObj_Command {
 public:
  virtual ~IGameObj_Command() = default;
  virtual void Execute(IGameObj& obj) = 0;
  virtual void Release() = 0;
};

// T is the command's own class. Commands come from their pool as the last user left them.
template <class T>
class GameObj_Command : public IGameObj_Command {
 public:
  using IGameObj_Command::Release;
  static T* Get() { return ObjectPool<T>::Inst().CreateObject(); }
  static void Release(T* o) { ObjectPool<T>::Inst().Release(o); }
};

}  // namespace Velkin::BigSceneFx::View
