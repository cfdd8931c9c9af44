#pragma once
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/VlkModule.h"
#include "host/draw/PropertyBlock.h"
#include "worldmap/objects/heads/lines/IMarchLineHandle.h"

namespace host {
class GameObject;
class LineRenderer;
class Material;
class Transform;
}  // namespace host

namespace SlgGame {

// Lends out the lines along which armies march. A line that comes from the pool has its old points until it gets others.
class MarchLinePoolMod : public VlkGame::VlkModule {
 public:
  class LineRenderHandle final : public IMarchLineHandle, public std::enable_shared_from_this<LineRenderHandle> {
   public:
    static std::shared_ptr<LineRenderHandle> Load(const std::string& resName);
    void Init(host::GameObject* instance);

    void UpdateStartPos(Vec3 pos, bool updateHeight) override;
    void UpdateEndPos(Vec3 pos, bool updateHeight) override;
    void SetPositions(const Vec3& start, const Vec3& end) override;
    void SetPositions(std::span<const Vec3> points) override;
    void SetTextureScale(float scale, bool clamp) override;
    void SetWidth(float width) override;
    void SetColor(const host::Color& clr) override;
    void Release() override;
    void Destroy() override;
    void SetActive(bool active) override;
    void SetName(const std::string& name) override;
    void SetUSpeed(float uSpeed) override;

   private:
    friend class MarchLinePoolMod;
    void LoadRes();
    void SetPoint(int index, Vec3 pos, bool updateHeight);
    host::Material* OwnMaterial();
    void LookAsInTemplate();

    Ref<host::LineRenderer> _lineRender;
    struct {
      host::Color startColor, endColor;
      float startWidth = 1, endWidth = 1;
      std::optional<host::PropertyBlock> material;  // where the line has changed its own
    } template_;
    // What waits for the renderer.
    std::optional<host::Color> _colorCache;
    float _width = -1;
    std::string _name;
    std::optional<std::vector<Vec3>> _posCache;
    bool loading_ = false, pooled_ = false;
  };

  static MarchLinePoolMod& Inst();

  Ref<host::Transform> lineRoot;  // for the game

  std::shared_ptr<IMarchLineHandle> GetLine(const std::string& resName);
  void ReleaseLine(const std::shared_ptr<IMarchLineHandle>& line);

  void Dispose() override;

 private:
  std::unordered_map<std::string, std::vector<std::shared_ptr<IMarchLineHandle>>> _lineRenderPool;
  bool disposed_ = false;  // and no line was asked for since
};

}  // namespace SlgGame
