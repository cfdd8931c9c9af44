#pragma once
#include "worldmap/objects/heads/MapHeadWidget.h"

namespace SlgGame {

class MapCity;

// Base of the panels over cities. Each is drawn anew, whatever has changed: the city, the player's alliance or the language.
class CityPanel : public MapHeadWidget {
 public:
  void OnInit() override;
  void OnShow(const std::any& param) override;
  void OnHide() override;
  void OnRefresh(uint64_t dataDirtyMask) override;
  bool NeedUpdate() const override { return true; }

 protected:
  enum class Side { Nobody, Friend, Foe };

  // A bar that gains one each second, and is full at a server time. Who watches it become full is told once, however often the
  // panel is drawn anew.
  class TickingBar : public host::Tracked {
   public:
    void Run(Bar bar, int64_t end, int64_t full, Func<void> onFull);
    void Stop();

   private:
    void Tick();
    Bar bar_;
    int64_t end_ = 0;  // the awaited one, also while the bar is hidden
    int64_t full_ = 0;
    Func<void> onFull_;
  };

  static bool IsMine(int64_t allianceId);
  static std::string Coloured(const std::string& text, Side side);

  virtual void HideAll() = 0;
  virtual void ShowOpenCity(const MapCity& city) = 0;
  // The city's name, behind the holder's tag where one is given, on the board of his side.
  void ShowName(Side side, const std::string* nick = nullptr);

  Label m_TxtName;
  Image m_ImgBackName;
  Ref<MapCity> mapCity;
  TickingBar ticking_;

 private:
  ByLod ownOffsets_;
  std::vector<Vec2> cityOffsets_;
};

}  // namespace SlgGame
