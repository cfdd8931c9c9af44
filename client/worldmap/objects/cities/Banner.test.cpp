#include "config/CommonParam.h"
#include "config/ConfigTest.h"
#include "config/tables/TableAlliance_Flag.h"
#include "worldmap/objects/cities/banner/AllianceFlagData.h"
#include "worldmap/objects/cities/banner/AllianceFlagUtils.h"

namespace SlgGame {
namespace {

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
  EXPECT_TRUE(flag.Recv(""));
  EXPECT_EQ(flag.ModelBgImg(), "Alliance_default.png");
  EXPECT_TRUE(flag.Recv(std::nullopt));
  EXPECT_EQ(flag.ModelBgImg(), "Eff_shield.png");
  EXPECT_EQ(AllianceFlagUtils::MakeFlag(false, true), "0#1001#2001#0");
}

TEST_F(Banners, WithoutRowsThereIsNoDefault) {
  Rows(R"({"Alliance_Flag": [{"id": 1001, "UnionFlagLevel": 1}]})");
  AllianceFlagData flag;
  EXPECT_FALSE(flag.Recv("1#2"));
  EXPECT_FALSE(flag.BgFramDef());
}

}  // namespace
}  // namespace SlgGame
