/*
 * Checks how an alliance's banner is read from its text and put on a model. The first tests fill
 * small tables, pass banner strings to Recv and compare the frame, icon, slider and colour that
 * come out. The last one sets pictures on a flag and looks at it before and after they have
 * loaded, since a banner must change as a whole.
 */
#include "config/CommonParam.h"
#include "config/ConfigTest.h"
#include "config/tables/TableAlliance_Flag.h"
#include "host/draw/MeshRenderer.h"
#include "host/draw/Picture.h"
#include "host/objects/GameObject.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/cities/banner/AllianceFlagModelProcessor.h"
#include "worldmap/objects/cities/banner/AllianceFlagUtils.h"
#include "worldmap/objects/testing/KindsTest.h"

namespace SlgGame {
namespace {

// The common parameters outlive a test, so they are cleared on both sides: the colour schedule set
// by one must not reach another.
struct Banners : ConfigTest {
  Banners() { CommonParamUtil::Clear(); }
  ~Banners() override { CommonParamUtil::Clear(); }
};

TEST_F(Banners, WhatIsWrongInOneGivesWayToADefault) {
  Rows(R"({"Alliance_Flag": [{"id": 1001, "UnionFlagLevel": 1, "Res1": "shield.png"}, {"id": 1002, "UnionFlagLevel": 1},
                             {"id": 2001, "UnionFlagLevel": 2}, {"id": 2002, "UnionFlagLevel": 2}],
           "Common_Params": [{"id": 1, "ParameterName": "AllianceColorSchedule", "ParameterValue": "00ff00"}]})");
  constexpr host::Color32 kGreen{0, 255, 0};
  struct Case {
    const char* banner;
    int frame, icon, slider;
    host::Color32 color;
    bool first = false;
  };
  // A banner reads frame, icon, then a slider number or a hex colour; a leading 0 before these
  // marks the first state. Unknown ids fall back to 1001 and 2001, while two parts alone lose even
  // valid ids. FF4B4B is 255, 75, 75 and gives slider 0.
  const Case cases[] = {{"1002#2002#0", 1002, 2002, 0, kGreen},
                        {"0#1002#2002#150#more", 1002, 2002, 150, kGreen, true},
                        {"x#77#abc", 1001, 2001, 0, kGreen},
                        {"1002#2002", 1001, 2001, 0, kGreen},
                        {"1002#2002#nocolour", 1002, 2002, 0, kGreen},
                        {"1002#2002#FF4B4B", 1002, 2002, 0, {255, 75, 75}},
                        {"1002#2002#4B4BFF", 1002, 2002, 33, {75, 75, 255}},
                        {"1002#2002#FF0000", 1002, 2002, 106, {255, 0, 0}}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.banner);
    AllianceFlagData flag;
    ASSERT_TRUE(flag.Recv(one.banner));
    EXPECT_EQ(std::tuple(flag.BgFramDef()->id, flag.IconDef()->id, flag.BgColorProgress, flag.IsFirstState()),
              std::tuple(one.frame, one.icon, one.slider, one.first));
    EXPECT_EQ(host::ToColor32(flag.AreaColor()), one.color);
  }

  AllianceFlagData flag;
  // Empty text and no text differ: the first gives a fixed picture, the second the default row,
  // whose shield.png becomes Eff_shield.png.
  EXPECT_TRUE(flag.Recv(""));
  EXPECT_EQ(flag.ModelBgImg(), "Alliance_default.png");
  EXPECT_TRUE(flag.Recv(std::nullopt));
  EXPECT_EQ(flag.ModelBgImg(), "Eff_shield.png");
  EXPECT_EQ(AllianceFlagUtils::MakeFlag(false, true), "0#1001#2001#0");
}

TEST_F(Banners, WithoutRowsThereIsNoDefault) {
  Rows(R"({"Alliance_Flag": [{"id": 1001, "UnionFlagLevel": 1}]})");
  AllianceFlagData flag;
  // There is a row of level 1 but none of level 2, and that is enough to refuse the banner and
  // leave the frame unset.
  EXPECT_FALSE(flag.Recv("1#2"));
  EXPECT_FALSE(flag.BgFramDef());
}

struct FlagModels : KindsTest {
  FlagModels() : KindsTest(Pictures()) {}
  static Files Pictures() {
    Files files;
    const auto png = host::Picture(1, 1).Png();
    for (std::string name : {"rim", "round", "star", "crown"}) files.push_back({"f/" + name + ".png", {png.begin(), png.end()}});
    return files;
  }
};

TEST_F(FlagModels, PutABannerOnAsAWhole) {
  host::GameObject* flag = host::GameObject::Create("flag");
  auto* cloth = host::GameObject::Create("cloth", flag->transform())->AddComponent<host::MeshRenderer>();
  AllianceFlagModelProcessor banner;
  // In the first round the flag stays hidden until its pictures are there. In the second it stays
  // visible, still in the old colour, until the new ones have loaded.
  for (bool isNew : {true, false}) {
    const host::Color color{0, isNew ? 1.0f : 0.5f, 0}, before = cloth->Material()->GetColor("_BannerColor");
    banner.InitFlagRoot(flag);
    banner.SetAllianceFlag("rim.png", "round.png", isNew ? "star.png" : "crown.png", color);
    EXPECT_EQ(flag->ActiveSelf(), !isNew) << "the model may still wear another alliance's";
    EXPECT_EQ(cloth->Material()->GetColor("_BannerColor"), before) << "which is the old picture's";
    FinishLoads();
    EXPECT_TRUE(flag->ActiveSelf() && cloth->Material()->GetTexture("_PatternTex"));
    EXPECT_EQ(cloth->Material()->GetColor("_BannerColor"), color);
  }
}

}  // namespace
}  // namespace SlgGame
