/*
 * Checks the conversation's equality and text form, the JSON writer, the byte string helpers and
 * the framing of lists. Most tests walk a table of inputs and expected results, with records built
 * by Made from a short text form. The expected strings are exact, so a change to a stored or
 * printed format shows up here.
 */
#include "chat/proto/ConversationKey.h"
#include "chat/proto/ConversationText.h"
#include "chat/proto/SizedBlob.h"
#include "chat/testing/Written.h"
#include "messages/chat/errors.h"
#include "messages/chat/mail.h"
#include "messages/chat/people.h"
#include "protocol/worldmap/FieldVisitor.h"

namespace Tessaly::IM::Proto {
namespace {

// Fields left out count as their defaults between two records, but not against null, where it
// matters whether type or line was set.
TEST(Conversation, IsTheSameByItsValues) {
  const struct {
    const char *one, *other;
    bool same;
  } cases[] = {
      {"target: 'a'", "type: Single target: 'a' line: 0", true},
      {"target: 'a'", "target: 'A'", false},
      {"target: 'a'", "target: 'a' line: 1", false},
      {"target: 'a'", "target: 'a' type: Group", false},
      {"target: 'a'", nullptr, true},
      {"type: Single", nullptr, false},
  };
  ConversationEqualityComparer comparer;
  for (auto [one, other, same] : cases) {
    auto x = Made<Conversation>(one), y = other ? Made<Conversation>(other) : nullptr;
    EXPECT_EQ(x->Same(y.get()), same) << one;
    // The comparer takes null as equal only to null. The fifth row is where the two part: Same
    // says true and Equals says false.
    EXPECT_EQ(comparer.Equals(x.get(), y.get()), same && y) << one;
    // Equal records must hash alike, even when one spells out the defaults and the other leaves
    // them out.
    if (same && y) EXPECT_EQ(comparer.GetHashCode(*x), y->HashCode());
  }
  EXPECT_TRUE(comparer.Equals(nullptr, nullptr));
}

TEST(Conversation, GoesThroughItsTextForm) {
  // The rows cover an ordinary group, an empty target with a negative line, and a character
  // outside the basic plane, which takes the two units D83D and DE00.
  const std::pair<ConversationKey, std::string> cases[] = {
      {{Group, "g1", 3}, ":00670031|0000000100000003"},
      {{Single, "", -1}, ":|00000000FFFFFFFF"},
      {{Channel, "城😀", 0}, ":57CED83DDE00|0000000200000000"},
  };
  // The texts pile up in one string, so the later ones are read from a start other than 0 and with
  // earlier records before them.
  std::string all;
  for (auto& [conv, text] : cases) {
    size_t position = all.size();
    Conversation::Mail::ToString(*conv.Record(), all);
    EXPECT_EQ(all.substr(position), text);
    EXPECT_EQ(ConversationKey(Conversation::Mail::FromString(all, position)), conv);
    // The first text has 26 characters, so reading it must end on 25, right before the next ':'.
    EXPECT_EQ(position, all.size() - 1);
  }
  size_t position = 0;
  // The type gets its 8 digits, but only one is left for the line, so the read runs off the end.
  EXPECT_THROW(Conversation::Mail::FromString(":0067|000000010", position), std::out_of_range);
}

TEST(MsgParser, WritesJson) {
  // A record, its list and the records in that list make three levels, so the starting depths 18,
  // 19 and 20 put the cut at each in turn.
  auto search = Made<SCUserSearch>("infos { extras { fVal: 1.5 } } infos {}");
  auto odd = SCNMailNotify::New();
  // A number outside the named values, to reach the form with brackets.
  odd->BoxType(MailBoxType(7));
  const std::pair<std::string, const char*> cases[] = {
      {MsgParser::ToJson(nullptr), "null"},
      {MsgParser::ToJson("a\"b\n\\"), R"("a\"b\n\")"},
      {MsgParser::ToJson(*Made<SCError_Player_Mute>("reason: 1 time: 600")), R"({"msgid":9104,"reason":1,"type":0,"time":600})"},
      {MsgParser::ToJson(*SCPullUser::New()), R"({"msgid":401,"info":null})"},
      {MsgParser::ToJson(*Made<SCPullFriendList>("ids: 'a' ids: 'b'")), R"({"msgid":701,"ids":["a","b"],"remarkNames":null})"},
      {MsgParser::ToJson(*CSMailReadAll::New()), R"({"msgid":813,"boxType":"<ENUM:MailBoxType::SEND>"})"},
      {MsgParser::ToJson(*odd), R"j({"msgid":817,"boxType":"<ENUM:MailBoxType::(7)>"})j"},
      {MsgParser::ToJson(*Made<UserInfoExtra>("bVal: true fVal: 1.5 rVal: 'A'")),
       R"({"msgid":0,"key":"","bVal":true,"iVal":0,"lVal":0,"fVal":1.5,"dVal":0,"sVal":"","rVal":"<DATA:QQ==>"})"},
      {MsgParser::ToJson(*search, 18), R"({"msgid":404,"infos":[{"msgid":0},{"msgid":0}]})"},
      {MsgParser::ToJson(*search, 19), R"({"msgid":404,"infos":["<UserInfo:2>"]})"},
      {MsgParser::ToJson(*search, 20), R"({"msgid":404})"},
  };
  for (auto& [json, expected] : cases) EXPECT_EQ(json, expected);
}

TEST(ByteStringUtility, TellsNothingFromEmpty) {
  using Bytes = ByteStringUtility;
  const std::span<const uint8_t> none, some = BytesOf("abcd");
  // The overload with one argument returns a plain string and can't report absence, unlike the one
  // with a range below.
  EXPECT_EQ(Bytes::CopyFrom(none), "");
  EXPECT_EQ(Bytes::CopyFrom(none, 0, 0), std::nullopt);
  EXPECT_EQ(Bytes::CopyFrom(some, 1, 2), "bc");
  EXPECT_THROW(Bytes::CopyFrom(some, 3, 2), std::out_of_range);
  EXPECT_EQ(Bytes::CopyFrom({}, nullptr), std::nullopt);
  EXPECT_EQ(Bytes::CopyFrom("é", nullptr), "é");
  // The length is given because the second byte is zero, where a plain literal would end.
  EXPECT_EQ(Bytes::CopyFrom("é", "UTF-16LE"), std::string("\xe9\0", 2));
  EXPECT_EQ(Bytes::FromBase64({}), std::nullopt);
  EXPECT_EQ(Bytes::FromBase64("QQ=="), "A");
}

TEST(SizedBlob, FramesEachPieceAndRefusesWhatIsCutShort) {
  // 200 doesn't fit in seven bits, so this piece needs two length bytes: 0xc8 for the low bits
  // with the mark, then 1.
  std::string longer(200, 'x');
  auto notice = Made<GroupNotice>("likeRoles: 'ab' likeRoles: '' likeRoles: '" + longer + "'");
  std::vector<uint8_t> blob = SizedBlob::Of(notice->LikeRolesList());
  EXPECT_THAT(std::vector(blob.begin(), blob.begin() + 7), testing::ElementsAre(2, 'a', 'b', 0, 0xc8, 1, 'x'));
  EXPECT_THAT(SizedBlob::Pieces(blob), testing::ElementsAre("ab", "", longer));
  // The cuts fall inside "ab", between the two length bytes of the long piece, and inside its
  // text.
  for (size_t size : {2, 5, 100}) EXPECT_THROW(SizedBlob::Pieces(std::span(blob).first(size)), CodecError) << size;
}

}  // namespace
}  // namespace Tessaly::IM::Proto
