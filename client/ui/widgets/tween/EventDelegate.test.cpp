/*
 * Checks delegates that call a component's methods by name, and references that read and write its
 * values by name. Door offers methods with arguments, without any and with a result, along with
 * two fields and a property, so that both lookups can be followed through the text in heard and
 * the log.
 */
#include "ui/widgets/tween/EventDelegate.h"

#include "ui/framework/UITest.h"
#include "ui/widgets/tween/PropertyReference.h"

using namespace VkGUI;
using testing::HasSubstr;

namespace {

class Door : public host::Component {
  DESCRIBE(Door, host::Component)

 public:
  int width = 3;
  std::string sign, heard;
  float Angle() const { return angle_; }
  // The cap shows that a write goes through the setter: 100 ends as 90.
  void Angle(float angle) { angle_ = std::min(angle, 90.0f); }
  void Open(int wide, Door* with) { heard += Format("{0} {1};", wide, with->sign); }
  void Close() { heard += "closed;"; }
  // Can be offered, but is refused when a delegate looks it up, because it returns something.
  int Knock() { return 1; }
  void Fields(host::FieldList& f) override {
    f("width", width);
    f("sign", sign);
  }

 private:
  float angle_ = 0;
};
OFFER_METHOD(Door, Open);
OFFER_METHOD(Door, Close);
OFFER_METHOD(Door, Knock);
OFFER_PROPERTY(Door, Angle);

class Named : public VlkGame::UITest {
 protected:
  void SetUp() override {
    UITest::SetUp();
    door = GameObject::Create("Gate")->AddComponent<Door>();
  }
  Door* door = nullptr;
};

TEST_F(Named, MethodsGetTheirArgumentsAsTheyAreAtTheCall) {
  EventDelegate::List list;
  // Refers into the first entry of the list, so it may be used only until the next Add, which can
  // move the entries.
  auto& parameters = EventDelegate::Add(list, {door, "Open"}).parameters();
  ASSERT_EQ(parameters.size(), 2u);
  parameters[0].obj = parameters[1].obj = door;
  parameters[0].field = "width";
  EventDelegate::Add(list, {door, "Close"}, true);
  // The plain function binds the same object and method as the named Close, so the two are equal
  // and the earlier entry comes back with its oneShot still set.
  EXPECT_TRUE(EventDelegate::Add(list, Func<void>(door, &Door::Close)).oneShot);  // the one that is there
  door->width = 5;
  door->sign = "north";
  EventDelegate::Execute(list);
  EXPECT_EQ(std::exchange(door->heard, ""), "5 north;closed;");
  ASSERT_EQ(list.size(), 1u);
  EXPECT_EQ(list[0].ToString(), "Door/Open");

  // Angle is a float and Open takes an int. Arguments are not converted as PropertyReference does
  // it, so the call is refused and only Close is heard.
  list[0].parameters()[0].field = "Angle";
  list.insert(list.end(), {{door, "Knock"}, {door, "Close"}});
  EventDelegate::Execute(list);
  EXPECT_EQ(door->heard, "closed;");
  EXPECT_THAT(log.Take(), testing::AllOf(HasSubstr("Error calling Door.Open"), HasSubstr("Received: float, "),
                                         HasSubstr("Door.Knock must have a 'void' return type.")));
  host::DestroyNow(door);
  // The first entry still has the method it looked up, but its target is gone, so there is nothing
  // to call.
  EXPECT_FALSE(EventDelegate::IsValid(list) || list[0].Execute());
}

TEST_F(Named, ValuesAreMadeToFit) {
  struct Case {
    const char* name;
    std::any given;
    const char* then;  // width, sign and angle
  };
  // The cases share one door, so each text also shows what the earlier ones left. 2.5 becomes 2,
  // since halves go to the even number.
  for (const Case& one : {Case{"width", 2.5f, "2//0"},
                          {"width", "12", "12//0"},
                          {"sign", 1.5f, "12/1.5/0"},
                          {"sign", {}, "12/null/0"},
                          {"Angle", 100, "12/null/90"},
                          {"Angle", std::string("0.5"), "12/null/0.5"}}) {
    EXPECT_TRUE(PropertyReference(door, one.name).Set(one.given)) << one.then;
    EXPECT_EQ(Format("{0}/{1}/{2}", door->width, door->sign, door->Angle()), one.then);
  }
  PropertyReference width(door, "width");
  // The text is no number, a bool does not count as one, and height is unknown. The last fails
  // without a log line, so the bool's line ends the log.
  EXPECT_FALSE(width.Set("wide") || width.Set(true) || PropertyReference(door, "height").Set(1));
  EXPECT_THAT(log.Take(), testing::EndsWith("Unable to convert bool to int\n"));
  EXPECT_EQ(std::any_cast<int>(width.Get()), 12);
}

}  // namespace
