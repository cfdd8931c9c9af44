#include "worldmap/view/visuals/SimpleGameObjParam.h"

#include "worldmap/scene/pools/ObjectPool.h"

namespace Velkin::BigSceneFx::View {

SimpleGameObjParam* SimpleGameObjParam::Get() { return ObjectPool<SimpleGameObjParam>::Inst().CreateObject(); }

void SimpleGameObjParam::Release(SimpleGameObjParam* p) {
  p->Clear();
  ObjectPool<SimpleGameObjParam>::Inst().Release(p);
}

void SimpleGameObjParam::Clear() {
  static const SimpleGameObjParam cleared;
  *this = cleared;  // a copy, so that the name keeps its memory
}

}  // namespace Velkin::BigSceneFx::View
