#include "core_case.h"

namespace {
using Markup = CoreCase;

class Picture_ : public Counted {
 public:
  std::string name;
  static inline int live = 0;

  Picture_() { ++live; }

  ~Picture_() override { --live; }

  static Shared<Picture_> Find(std::string_view s) {
    if (s == "none") return {};
    Shared<Picture_> p = new Picture_;
    p->name = s;
    return p;
  }
};
ENUM(Size, S, M = 5, L)

struct Part {
  FIELDS(id, at, parts)
  int id = 0;
  Vec3 at;
  std::vector<Part> parts;
};
REGISTER(Part, void)

class Card : public Component {
 public:
  FIELDS(picture, pictures, flag, size, small, share, colour, layers, parts, names, to, cards, pressed)
  Shared<Picture_> picture;
  std::vector<Shared<Picture_>> pictures;
  std::optional<bool> flag;
  Size size = Size::S;
  std::uint8_t small = 7;
  float share = 0;
  Colour colour;
  LayerMask layers;
  std::vector<Part> parts;
  std::vector<std::string> names;
  Ref<Object> to;
  std::vector<Ref<Card>> cards;
  Event<void()> pressed;

  void OnText(const std::string& s) { Say("text:" + s); }

  void OnSize(Size s) { Say(ToText(s)); }

  void OnPlain() { Say("plain"); }

  Task OnTask(int n) {
    co_await NextFrame();
    Say("task" + std::to_string(n));
  }
};
REGISTER(Card, Component, OnText, OnSize, OnPlain, OnTask)

TEST_F(Markup, FieldsOfEveryKind) {
  Write("styles.xml",
        "<styles><colour name='pink' value='#ff5fa2'/><colour name='rose' value='@pink'/><Card name='big' size='L' "
        "names='s' to='.'/></styles>");
  auto o = Templates::Read(R"x(<object name="T" layer="Popup" rotation="0, 0, 90">
      <Card style="big" names="own" picture="a/b" pictures="x, y" flag="true" small="255" share="-1.5e-1" colour="@rose" layers="Unit Grid" cards="., In">
        <parts id="1" at="1, 2, 3"><parts id="11"/><parts id="12"/></parts><parts id="0x10" at="4"/></Card>
      <object name="In"><Card/></object></object>)x",
                           "T");
  auto c = o->Get<Card>();
  EXPECT_EQ(c->picture->name, "a/b");
  EXPECT_EQ(c->pictures[1]->name, "y");
  EXPECT_TRUE(*c->flag);
  EXPECT_EQ(c->size, Size::L);
  EXPECT_EQ(c->small, 255);
  EXPECT_EQ(c->share, -0.15f);
  EXPECT_EQ(c->colour.Print(), "#ff5fa2ff");
  EXPECT_EQ(c->layers.Print(), "Unit Grid");
  EXPECT_EQ(c->names, std::vector<std::string>{"own"});
  EXPECT_EQ(c->to, o);
  EXPECT_EQ(c->cards[1], o->Child("In")->Get<Card>());
  EXPECT_EQ(c->parts[0].parts[1].id, 12);
  EXPECT_EQ(c->parts[1].id, 16);
  EXPECT_EQ(c->parts[1].at, (Vec3{4, 4, 4}));
  EXPECT_EQ(o->Child("In")->layer, Layer::Popup);
  EXPECT_FALSE(o->ActiveInTree());
  Loop::Reset();
  EXPECT_EQ(Picture_::live, 0);
}

TEST_F(Markup, ATemplateUsedInAnotherIsChangedByName) {
  Write(
      "templates/Card.xml",
      R"x(<object name="Card"><Card names="a" cards="Title"/><object name="Title" layer="Unit"><Card size="M"/></object></object>)x");
  auto list = Copy(Templates::Read(R"x(<object name="List" layer="Grid">
      <use template="Card" name="First" Card.names="short" Title.Card.names="form"/>
      <use template="CARD" name="Second"><Card names="b"/>
        <object name="Title"><Card size="L"/></object><object name="New"/><object name="New"/></use></object>)x",
                                   "List"));
  auto first = list->Child("First"), second = list->Child("Second");
  EXPECT_EQ(first->Get<Card>()->names[0] + first->Get<Card>("Title")->names[0], "shortform");
  EXPECT_EQ(first->Get<Card>("Title")->size, Size::M);
  EXPECT_EQ(second->Get<Card>("Title")->size, Size::L);
  EXPECT_EQ(second->Get<Card>()->cards[0], second->Get<Card>("Title"));
  EXPECT_EQ(second->Components().size(), 1u);
  EXPECT_EQ(second->ChildCount(), 3);
  EXPECT_EQ(second->layer, Layer::Grid);
  EXPECT_EQ(second->Child("Title")->layer, Layer::Unit);
}

TEST_F(Markup, CallsGoToTheNearestReceiver) {
  auto o = Copy(Templates::Read(R"x(<object name="T"><Card/><object name="Button"><object name="Deep">
      <Card pressed="/Card.OnText(a; b/c) ; ../Card.OnSize(M); Card.OnPlain; Card.OnTask(3)"/></object></object></object>)x",
                                "T"));
  o->Get<Card>("Button/Deep")->pressed();
  Frames_(1);
  EXPECT_EQ(Said(), "text:a; b/c M plain task3 ");
}

TEST_F(Markup, WhateverDoesNotFitIsLoggedAndCounted) {
  Write("templates/Loop.xml", "<object name='Loop'><use template='Loop'/></object>");

  const struct {
    const char* markup;
    int errors;
  } cases[] = {
      {"<object><Card names='fine'/></object>", 0},
      {"<object", 1},
      {"", 1},
      {"<object name='Other'/>", 1},
      {"<Card/>", 1},
      {"<object colour='red' active='yes' position='1, 2' layer='Sky'/>", 4},
      {"<object><Nothing/></object>", 1},
      {"<object><Card nothing='1'><nor/></Card></object>", 2},
      {"<object><Card size='Q' small='256' share='nan' picture='none' colour='#12345' layers='Unit Sky' flag='maybe' "
       "enabled='1' style='none'/></object>",
       9},
      {"<object><Card small='-1' share='1,5' parts='1'/></object>", 3},
      {"<object><Card to='Nowhere' cards='., Nowhere'/></object>", 2},
      {"<object><Card pressed='Card.Nothing; Nothing; Card.OnPlain(1); Card.OnTask(x); Card.OnSize(9)'/></object>", 4},
      {"<object><Card pressed='Card.OnText(open'/></object>", 1},
      {"<use template='None'/>", 1},
      {"<use template='Loop'/>", 1},
  };

  for (auto& c : cases) {
    const int before = Templates::Errors();
    Templates::Read(c.markup, "T");
    EXPECT_EQ(Templates::Errors() - before, c.errors) << c.markup;
    errors += c.errors;
  }
  std::string deep;
  for (int i = 0; i < 100000; ++i) deep += "<object>";
  EXPECT_FALSE(Templates::Read(deep.c_str(), "T"));  // never closed
  ++errors;
  for (int i = 0; i < 100000; ++i) deep += "</object>";
  Templates::Read(deep.c_str(), "T");
  ++errors;
}

TEST_F(Markup, DataRecordsAreSharedAndWritable) {
  Write("data/Info/Part.xml", "<Part id='3'><parts id='4'/></Part>");
  auto* part = Templates::Data<Part>("Info/part");
  ASSERT_TRUE(part);
  EXPECT_EQ(part->parts[0].id, 4);
  part->id = 5;
  EXPECT_EQ(Templates::Data<Part>("Info/Part")->id, 5);
  EXPECT_FALSE(Templates::Data<Part>("Info/None"));
  EXPECT_FALSE(Templates::Data<Card>("Info/Part"));
}

// ---- tables and values --------------------------------------------------------------------------------------------
struct Row {
  FIELDS(id, json)
  KEY(id, at)
  int id = 0;
  std::string json;
  int at = 0;
};

struct LongRow : Row {
  FIELDS(json)
  std::vector<Row> json;
};
REGISTER(Row, void)
REGISTER(LongRow, Row)

TEST_F(Markup, AFieldHidesTheOneOfItsBase) {
  auto& fields = TypeOf<LongRow>().Fields();
  ASSERT_EQ(fields.size(), 2u);
  EXPECT_EQ(fields[1].value->kind, Kind::List);
  EXPECT_STREQ(TypeOf<Row>().keys, "id, at");
  EXPECT_STREQ(TypeOf<Part>().keys, "id");
}

TEST_F(Markup, ValuesReadWhatTheyPrint) {
  const struct {
    const ValueType& type;
    const char *text, *printed;
  } cases[] = {{valueType<std::int8_t>, " -128 ", "-128"},
               {valueType<std::int64_t>, "-9223372036854775808", "-9223372036854775808"},
               {valueType<std::uint64_t>, "0xffffffffffffffff", "18446744073709551615"},
               {valueType<int>, "007", "7"},
               {valueType<float>, ".1", "0.1"},
               {valueType<double>, "+1e300", "1e+300"},
               {valueType<bool>, "true", "true"},
               {valueType<Size>, "M", "M"},
               {valueType<Vec2>, "1, 2.5", "1,2.5"},
               {valueType<Colour>, "#f00", "#ff0000ff"},
               {valueType<DateTime>, "2019/4/1 5:06", "2019-04-01 05:06:00"}};

  for (auto& c : cases) {
    alignas(8) char value[64] = {};
    EXPECT_TRUE(ReadValue(c.type, value, c.text)) << c.text;
    EXPECT_EQ(PrintValue(c.type, value), c.printed);
  }
  int n = 3;
  for (const char* wrong : {"", "x", "1x", "2147483648", "--1", "1.5"})
    EXPECT_FALSE(ReadValue(valueType<int>, &n, wrong)) << wrong;
  EXPECT_EQ(n, 3);
}

TEST_F(Markup, RotationsComeBackFromTheirDegrees) {
  for (Vec3 d : {Vec3{20, -30, 40}, Vec3{90, 30, 0}, Vec3{-90, -170, 0}, Vec3{0, 170, -90}})
    EXPECT_LT(Distance(Quat::Degrees(d).Degrees(), d), 0.05f) << d.Print();
}

TEST_F(Markup, Dates) {
  const auto t = DateTime::Of(2019, 4, 30, 15, 4, 5);
  EXPECT_EQ(t.Format("残りHH時間 yyyy/MM/dd H:mmまで"), "残り15時間 2019/04/30 15:04まで");
  EXPECT_EQ(t.WeekDay(), 2);
  EXPECT_EQ(DateTime::Of(2020, 1, 31).AddMonths(1), DateTime::Of(2020, 2, 29));
  EXPECT_EQ(DateTime::Of(2020, 1, 31).AddMonths(-2), DateTime::Of(2019, 11, 30));
  EXPECT_EQ(DateTime::OfUnix(0).ticks, 621355968000000000);
  for (int day = 0; day < 3652059; day += 17) {
    const DateTime d = DateTime{}.AddDays(day);
    ASSERT_EQ(DateTime::Of(d.Year(), d.Month(), d.Day()), d);
  }
  DateTime u = t;
  EXPECT_TRUE(DateTime::Parse("9999-12-31T23:59:59.999Z", u));
  EXPECT_TRUE(DateTime::Parse("", u) && !u);
  for (const char* wrong : {"soon", "2019-13-01", "2019-02-29", "2019-01-01 24:00:00", "2019-01-01x", "2019"})
    EXPECT_FALSE(DateTime::Parse(wrong, u)) << wrong;
}

TEST_F(Markup, RulesDrawTheSameNumbersWhateverElseIsDrawn) {
  const auto draw = [] {
    Random::Seed(50);
    std::vector<float> v;
    for (int i = 0; i < 9; ++i) v.push_back(float(Random::Int(-5, 5)) + Random::Float(0, 1));
    return v;
  };
  const auto first = draw();
  Random::LookInt(0, 100);
  EXPECT_EQ(draw(), first);
  for (int i = 0; i < 1000; ++i) EXPECT_EQ(Random::Int(3, 5) / 3 + Random::Int(5, 5), 6);
}
}  // namespace
