/*
 * Declares the army side of a content, split into a plain base that does the work and a template
 * that adds the object's class.
 */
#pragma once
#include <cstdint>

#include "host/base/Ref.h"

namespace SlgGame {

class CommonContentResProxy;
class MapObjBase;

// Shows a content's object as an army, below the proxy's root.
class ContentFightLogic : public host::Tracked {
 public:
  virtual ~ContentFightLogic() = default;

  virtual CommonContentResProxy* ResProxyBase() const = 0;
  // An override has to set the mark too: without it each OnShow creates again and OnRelease
  // destroys nothing.
  virtual void OnCreate() { _isCreateArmy = true; }
  virtual void OnShow();
  virtual void OnHide();
  virtual void OnRelease();
  virtual void OnRefresh(uint64_t dataDirtyMask) {}

 protected:
  virtual MapObjBase* Object() const = 0;
  bool _isCreateArmy = false;
};

template <class T>
class MapObjContentFightLogicBase : public ContentFightLogic {
 public:
  virtual T* OBJ() const = 0;

 protected:
  MapObjBase* Object() const final { return OBJ(); }
};

}  // namespace SlgGame
