/*
 * Starts a tween on the object's own transform from stored settings and keeps its handle, so each
 * component has at most one running. Create replaces the tween before it, and destroying the
 * component stops the last.
 */
#include "host/animation/TweenComponent.h"

#include "host/objects/GameObject.h"

namespace host {

REGISTER(TweenComponent);

TweenComponent* TweenComponent::Find(const GameObject& object, std::string_view id) {
  for (Component* component : object.Components())
    if (auto* tween = dynamic_cast<TweenComponent*>(component); tween && tween->id == id) return tween;
  return nullptr;
}

Tween TweenComponent::Create() {
  Stop();
  switch (kind) {
    case Kind::Move: tween_ = Tween::Move(transform(), endValue, duration); break;
    case Kind::LocalMove: tween_ = Tween::LocalMove(transform(), endValue, duration); break;
    case Kind::Rotate: tween_ = Tween::Rotate(transform(), endValue, duration); break;
    case Kind::LocalRotate: tween_ = Tween::LocalRotate(transform(), endValue, duration); break;
    case Kind::Scale: tween_ = Tween::Scale(transform(), endValue, duration); break;
    case Kind::Bezier: tween_ = Tween::Bezier(transform(), firstControl, secondControl, endValue, duration); break;
    case Kind::LocalBezier: tween_ = Tween::LocalBezier(transform(), firstControl, secondControl, endValue, duration); break;
  }
  // The result and tween_ share one motion: a caller can add OnComplete, and Stop still ends it.
  return tween_.Ease(ease).Id(id);
}

void TweenComponent::OnDestroyed() {
  // The motion is bound to the transform, and would run on if the component alone were destroyed.
  Stop();
  Component::OnDestroyed();
}

void TweenComponent::Fields(FieldList& f) {
  f("id", id);
  f("kind", kind);
  f("ease", ease);
  f("duration", duration);
  f("endValue", endValue);
  f("firstControl", firstControl);
  f("secondControl", secondControl);
}

}  // namespace host
