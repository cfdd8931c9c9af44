#pragma once
// The two children of an AdvancedText. They learn what to draw while the text builds its own mesh.
#include <span>

#include "host/base/Action.h"
#include "host/canvas/Graphic.h"

namespace VkGUI {

// Puts off to the end of the frame what a graphic asks for while the canvas rebuilds.
class GraphicsDirtyHelper {
 public:
  enum DirtyType : int { None = 0, Material = 1, Vertices = 2, Layout = 4 };

  GraphicsDirtyHelper(host::Component* owner, Func<void> setMaterialDirty, Func<void> setVerticesDirty, Func<void> setLayoutDirty);
  host::RoutineHandle TrySetDirty(DirtyType type);  // none unless this call started the wait
  void Replay();                                    // now; for an owner whose routines end

 private:
  host::Routine DelayedSetDirty();
  void Run(int types) const;

  Ref<host::Component> owner_;
  Func<void> setMaterialDirty_, setVerticesDirty_, setLayoutDirty_;
  int dirtyType_ = None;
  bool hasDelayedSetDirty_ = false;
};

class AdvancedTextLayer : public host::Graphic {
  DESCRIBE(AdvancedTextLayer, host::Graphic)

 public:
  AdvancedTextLayer();
  void SetLayoutDirty() override { graphicsDirtyHelper_.TrySetDirty(GraphicsDirtyHelper::Layout); }
  void SetVerticesDirty() override;
  void SetMaterialDirty() override { graphicsDirtyHelper_.TrySetDirty(GraphicsDirtyHelper::Material); }

 protected:
  void OnDisable() override;
  void OnRectChanged() override {}  // the text is as large, and goes first
  void OnPopulateMesh(host::UIMesh& mesh) final;
  virtual void Fill(host::UIMesh& mesh) const = 0;

 private:
  void Queue();

  GraphicsDirtyHelper graphicsDirtyHelper_;
  bool waiting_ = false;  // for its turn in the canvas's rebuild
};

class AdvancedTextImage : public AdvancedTextLayer {
  DESCRIBE(AdvancedTextImage, AdvancedTextLayer)

 public:
  host::Texture* ImageTexture() const { return tex_; }
  void ImageTexture(host::Texture* texture);
  const std::vector<host::UIVertex>& ImageVertices() const { return vertexStream_; }
  void ImageVertices(std::span<const host::UIVertex> vertices);  // four for each picture
  host::Texture* MainTexture() const override { return tex_; }

 protected:
  void Fill(host::UIMesh& mesh) const override;

 private:
  std::vector<host::UIVertex> vertexStream_;
  Ref<host::Texture> tex_;
};

class AdvancedUnderline : public AdvancedTextLayer {
  DESCRIBE(AdvancedUnderline, AdvancedTextLayer)

 public:
  void Add(const host::Vec3& start, const host::Vec3& end);
  void Clear();
  // Lines grow downward: a thickness of 2 reads as -2.
  float height() const { return offset_.y; }
  void height(float thickness);

 protected:
  void Fill(host::UIMesh& mesh) const override;

 private:
  std::vector<std::pair<host::Vec3, host::Vec3>> posList_;
  host::Vec3 offset_{0};
};

}  // namespace VkGUI
