#pragma once
#include <memory>
#include <vector>

#include "worldmap/objects/display/ObjectContentBase.h"
#include "worldmap/scene/layers/LayerLogicHandler.h"

namespace SlgGame {

// The layer of one kind. It owns every content that it ever made, and binds free ones to objects.
class ObjectLayerHandler : public Velkin::BigSceneFx::LayerLogicHandler {
 public:
  using Layer = Velkin::BigSceneFx::Layer;

  Layer* OwnerLayer() const { return _ownerLayer; }
  void OnBuild(Layer* layer, const Velkin::BigSceneFx::SceneInitParam& para) override;
  // Objects that outlast the map are left without node and content.
  void OnDispose() override;
  size_t ContentsInUse() const { return contents_.size() - _contentPool.size(); }

 protected:
  virtual std::unique_ptr<ObjectContent> NewContent() const = 0;
  ObjectContent* Alloc();
  void Free(ObjectContent* content);
  // A free content, linked with the object both ways and listening to it.
  ObjectContent* Bind(ObjectDataBase& obj);
  void Report(const char* problem) const;  // after the class's name

  int32_t _currentLayerId = -1;

 private:
  std::vector<std::unique_ptr<ObjectContent>> contents_;
  std::vector<ObjectContent*> _contentPool;
};

// The one handler of a kind, from the making of the map's layers to their end.
template <class Self, class CONTENT, class Base>
class HandlerOfKind : public Base {
 public:
  static inline Self* Inst = nullptr;

  ~HandlerOfKind() override { Resign(); }
  void OnDispose() override {
    Base::OnDispose();
    Resign();
  }

  CONTENT* AllocContent() { return static_cast<CONTENT*>(this->Alloc()); }
  void ReturnContent(CONTENT*& o) {
    if (o) this->Free(std::exchange(o, nullptr));
  }

 protected:
  void TakeOffice(Self* self) {
    if (Inst) this->Report(" instance exist!!!");
    Inst = self;
    inst_ = this;
  }
  std::unique_ptr<ObjectContent> NewContent() const override { return std::make_unique<CONTENT>(); }

 private:
  void Resign() {
    if (inst_ == this) {
      Inst = nullptr;
      inst_ = nullptr;
    }
  }
  static inline HandlerOfKind* inst_ = nullptr;
};

}  // namespace SlgGame
