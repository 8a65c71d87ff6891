/*
 * Checks the comparing, cloning and creating functions that TypeUtility hands out per type, and
 * the type predicates of TypeExtension. DescribeTypes registers a few small classes and one record
 * with a field of nearly each supported kind. The fixture fills that record, and two tables, one
 * of single changes and one of places in the record, are combined so that each change is tried at
 * each depth. Later tests cover what lies outside the fields, destroyed engine objects, nulls,
 * returning forms and errors.
 */
#include "devtools/types/type_extension.h"
#include "devtools/types/type_utility.h"
#include "engine/core/classes/value.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/core/scene/scene.h"
#include "engine/maths/curve.h"
#include "scripts.h"

#include <cmath>
#include <gmock/gmock.h>

using namespace devtools;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Gets its fields from the Marshal specialisation below and not from the script registry, so it
// tests the second way in which a type can tell its fields.
struct Pair
{
    int left = 0;
    std::shared_ptr<std::vector<int>> right;
};

}   // namespace

// The specialisation has to stand in front of the first use of Marshal<Pair>, and outside the
// unnamed namespace, since it belongs to engine.
template <>
struct engine::Marshal<Pair> : MarshalFields<Pair>
{
    static constexpr auto fields = std::tuple(NamedField{"left", &Pair::left}, NamedField{"right", &Pair::right});
};

namespace {

enum class Mood : std::uint8_t
{
    Calm,
    Angry
};

// Held through an AssetRef, so a clone refers to the same skin and makes no second one.
struct Skin : Asset
{};

// The member unlisted is not registered. Because it lies between count and weight, copying that
// stretch of memory as one block would overwrite it, and the tests would notice.
struct Item
{
    std::string name;
    int count = 0;
    int unlisted = 0;   // between two listed numbers
    int weight = 0;
};

/// Equal by its number alone.
struct Ticket
{
    bool Equals(const Ticket& other) const { return number == other.number; }

    int number = 0;
    int seat = 0;
};

// Without a default constructor no new one can be made. A clone therefore works only where the
// target already has one to fill.
struct Fixed
{
    explicit Fixed(int value) : value(value) {}
    int value;
};

// Its id is reached only through the Parent entry of Everything, so inherited fields are tested as
// well.
struct Base
{
    std::int64_t id = 0;
};

// The members children and next make the type contain itself, once by value in a vector and once
// behind a pointer. A plan for it must therefore cope with meeting the type again while it is
// being built.
struct Everything : Base
{
    bool flag = false;
    Mood mood = Mood::Calm;
    float speed = 0;
    double exact = 0;
    std::string text;
    Vector3 place;
    Curve curve;
    Handle<GameObject> object;
    AssetRef<Skin> skin;
    Item held;
    std::shared_ptr<Item> pointed;
    std::optional<int> maybe;
    Ticket ticket;
    Pair pair;
    Value loose;
    std::vector<float> numbers;
    std::vector<bool> flags;
    std::vector<Item> items;
    std::vector<std::shared_ptr<Item>> pointers;
    std::vector<std::vector<int>> rows;
    std::shared_ptr<std::vector<int>> list;
    std::array<Item, 2> both;
    std::map<std::string, std::shared_ptr<Item>> byName;
    std::vector<Everything> children;
    std::shared_ptr<Everything> next;
    std::shared_ptr<Fixed> fixed;

    // Neither of these two is registered as a field: one is a property with getter and setter, the
    // other is static. Comparing and cloning have to pass over both.
    int property = 0;
    inline static int shared = 0;
};

// A member left out here is invisible to the type tools. A new member of Everything needs its
// entry here, a value in Flat() and a line in the table of changes, or no test covers it.
void DescribeTypes(script::ScriptRegistry& r)
{
    r.Class<Skin>([](auto&) {});
    r.Class<Item>([](ClassRecord<Item>& c) {
        c.Field("name", &Item::name).Field("count", &Item::count).Field("weight", &Item::weight);
    });
    r.Class<Ticket>([](ClassRecord<Ticket>& c) { c.Field("number", &Ticket::number).Field("seat", &Ticket::seat); });
    r.Class<Fixed>([](ClassRecord<Fixed>& c) { c.Field("value", &Fixed::value); });
    r.Class<Base>([](ClassRecord<Base>& c) { c.Field("id", &Base::id); });
    r.Class<Everything>([](ClassRecord<Everything>& c) {
        using E = Everything;
        c.Parent<Base>();
        c.Field("flag", &E::flag).Field("mood", &E::mood).Field("speed", &E::speed).Field("exact", &E::exact);
        c.Field("text", &E::text).Field("place", &E::place).Field("curve", &E::curve).Field("object", &E::object);
        c.Field("skin", &E::skin).Field("held", &E::held).Field("pointed", &E::pointed).Field("maybe", &E::maybe);
        c.Field("ticket", &E::ticket).Field("pair", &E::pair).Field("loose", &E::loose).Field("numbers", &E::numbers);
        c.Field("flags", &E::flags).Field("items", &E::items).Field("pointers", &E::pointers).Field("rows", &E::rows);
        c.Field("list", &E::list).Field("both", &E::both).Field("byName", &E::byName).Field("children", &E::children);
        c.Field("next", &E::next).Field("fixed", &E::fixed);
        c.Property(
            "property", [](E& self) { return self.property; }, [](E& self, int to) { self.property = to; });
        c.StaticField("shared", &E::shared);
    });
}
// Being the initialiser of a constant, this runs before main, and so before SetUpTestSuite starts
// the scripts with the collected describers.
const bool typesAdded = AddToScripts(DescribeTypes);

template <class T>
std::shared_ptr<T> Shared(T value)
{
    return std::make_shared<T>(std::move(value));
}

class TypeTools : public WithScripts
{
protected:
    /// Shares nothing with another one but its engine objects.
    Everything Flat() const
    {
        Everything e;
        // Too large for 32 bits, so a copy through a narrower number would lose it.
        e.id = 1ll << 40;
        e.speed = 1.5f;
        e.exact = 0.1;
        // A short string lies inside the string object itself; a long one has memory of its own,
        // which a careless copy would share.
        e.text = "a text that is too long to lie inside its string";
        e.curve = Curve({{0, 0}, {1, 1}});
        e.object = object;
        e.skin = skin;
        e.pointed = Shared(Item{"sword", 1});
        e.maybe = 0;
        e.pair = {1, Shared(std::vector{1})};
        e.loose = Value::List{1, "two", Value::Record{{"three", true}}};
        e.numbers = {1, 2, 3};
        e.flags = {true, false};
        e.items = {{"a", 1}, {"b", 2}};
        // The null beside a filled pointer lets the changes go both ways: an entry that gets an
        // object, and an object whose content differs. The map byName has the same mixture.
        e.pointers = {Shared(Item{"c", 3}), nullptr};
        e.rows = {{1}, {}, {2, 3}};
        e.list = Shared(std::vector<int>());
        e.byName = {{"d", Shared(Item{"d", 4})}, {"e", nullptr}};
        return e;
    }
    Everything Nested() const
    {
        // Four flat records in all: the outer one, its two children and the one behind next. They
        // share the fixture's object and skin, and everything else is made anew by each call of
        // Flat().
        Everything e = Flat();
        e.children = {Flat(), Flat()};
        e.next = Shared(Flat());
        return e;
    }

    Handle<GameObject> object = &GameObject::Create("object");
    AssetRef<Skin> skin = Make<Skin>();
};

// Pairs the text of a statement with a function that carries it out, so that a failed check can
// name the change.
#define CHANGE(what)                                                                                                   \
    {                                                                                                                  \
#what, [](Everything & e) { what; }                                                                            \
    }
// Each entry must leave a record from Flat() different in its fields, and as little as possible:
// the floats move by one step of nextafter, the text keeps its length, and exchanging key "e" for
// "f" keeps both the size of the map and the null value. The parentheses round Value::Record keep
// the macro from splitting at the comma within the braces.
const std::pair<const char*, void (*)(Everything&)> changes[] = {
    CHANGE(e.id *= 2),
    CHANGE(e.flag = true),
    CHANGE(e.mood = Mood::Angry),
    CHANGE(e.speed = std::nextafter(e.speed, 2.f)),
    CHANGE(e.exact = std::nextafter(e.exact, 1.0)),
    CHANGE(e.text.back() = '!'),
    CHANGE(e.place.z = 1),
    CHANGE(e.curve.SetKey(1, {1, 2})),
    CHANGE(e.object = nullptr),
    CHANGE(e.skin = Make<Skin>()),
    CHANGE(e.held.weight = 1),
    CHANGE(e.pointed->count = 2),
    CHANGE(e.pointed = nullptr),
    CHANGE(e.maybe = 1),
    CHANGE(e.maybe.reset()),
    CHANGE(e.ticket.number = 1),
    CHANGE(e.pair.right->back() = 2),
    CHANGE(std::get<Value::List>(e.loose.data)[2] = (Value::Record{{"three", false}})),
    CHANGE(e.numbers[2] = 4),
    CHANGE(e.numbers.push_back(0)),
    CHANGE(e.flags[1] = true),
    CHANGE(std::swap(e.items[0], e.items[1])),
    CHANGE(e.items.resize(8)),
    CHANGE(e.pointers[0]->name = "x"),
    CHANGE(e.pointers[1] = Shared(Item())),
    CHANGE(e.rows[2][1] = 0),
    CHANGE(e.list = nullptr),
    CHANGE(e.list->push_back(1)),
    CHANGE(e.both[1].count = 1),
    CHANGE(e.byName["d"]->weight = 1),
    CHANGE(e.byName.erase("e"); e.byName["f"]),
    CHANGE(e.byName.erase("d")),
};
#undef CHANGE

// The record itself, one inside a vector and one behind a pointer. These need a record from
// Nested(), as Flat() leaves children empty and next null.
Everything& (*const places[])(Everything&) = {
    [](Everything& e) -> Everything& { return e; },
    [](Everything& e) -> Everything& { return e.children[1]; },
    [](Everything& e) -> Everything& { return *e.next; },
};

// Every change is tried at every place. The comparison is asked in both orders, since a missing
// map key or a null might be noticed from one side only.
TEST_F(TypeTools, EachSingleDifferenceIsFoundAndCopiedBothWays)
{
    const auto& same = TypeUtility::GetTypeCmp<Everything>();
    const auto& clone = TypeUtility::GetTypeClone<Everything>();
    ASSERT_TRUE(same(Nested(), Nested()));
    for (auto place : places) {
        for (auto [what, change] : changes) {
            SCOPED_TRACE(what);
            Everything changed = Nested();
            change(place(changed));
            EXPECT_FALSE(same(changed, Nested()));
            EXPECT_FALSE(same(Nested(), changed));

            // The target first takes the change and then goes back. One entry thus covers both
            // directions, such as a vector that grows from 2 items to 8 and shrinks again.
            Everything target = Nested();
            clone(target, changed);
            EXPECT_TRUE(same(target, changed));
            clone(target, Nested());
            EXPECT_TRUE(same(target, Nested()));
        }
    }
}

TEST_F(TypeTools, ACloneSharesNothingButEngineObjects)
{
    const Everything source = Nested();
    for (auto place : places) {
        for (auto [what, change] : changes) {
            Everything copy = TypeUtility::GetTypeCloneWithReturn<Everything>()(source);
            ASSERT_TRUE(TypeUtility::GetTypeCmp<Everything>()(copy, source));
            EXPECT_EQ(place(copy).object.Get(), object.Get());
            EXPECT_EQ(place(copy).skin.Get(), skin.Get());
            // Were any memory shared with the copy, this change would reach the source too, and
            // the source would no longer equal a fresh Nested().
            change(place(copy));
            ASSERT_TRUE(TypeUtility::GetTypeCmp<Everything>()(source, Nested())) << what;
        }
    }
    // One holder is the fixture, and four are the outer record, its two children and next. The
    // copies have ended with their rounds of the loop and count no more.
    EXPECT_EQ(skin->HolderCount(), 5) << "the fixture and the four records of the source";
}

TEST_F(TypeTools, WhatIsNoFieldIsNeitherComparedNorChanged)
{
    Everything source = Flat();
    Everything target = Flat();
    // All four members are outside the registered fields, so the 7 must neither disturb the
    // comparison nor be overwritten by the clone.
    target.property = target.held.unlisted = target.items[1].unlisted = target.pointed->unlisted = 7;
    // The seat is a registered field, but Ticket::Equals looks at the number alone. So the records
    // count as equal here, and the clone still copies the seat.
    source.ticket.seat = 3;
    source.place.x = 1e-7f;   // within the tolerance of the vectors' own operator
    // Zero and minus zero differ in their bits but are equal as numbers, so floats can't be
    // compared as raw memory.
    source.numbers[0] = 0.f;
    target.numbers[0] = -0.f;
    EXPECT_TRUE(TypeUtility::GetTypeCmp<Everything>()(target, source));

    const Item* pointed = target.pointed.get();
    TypeUtility::GetTypeClone<Everything>()(target, source);
    EXPECT_THAT((std::array{target.property, target.held.unlisted, target.items[1].unlisted, pointed->unlisted}),
                testing::Each(7));
    // The clone has filled the Item that was already there instead of putting a new one in its
    // place; otherwise its unlisted 7 would be gone.
    EXPECT_EQ(target.pointed.get(), pointed);
    EXPECT_EQ(target.ticket.seat, 3) << "Equals decides the comparison only";
}

TEST_F(TypeTools, ADestroyedObjectEqualsNone)
{
    const Everything before = Flat();
    Everything none = Flat();
    none.object = nullptr;
    none.skin = nullptr;
    Destroy(object.Get());
    Frame::Run(0.01);
    // The object is gone and now equals null, but the skin of one record still lives, so the two
    // still differ. Only when the skin is destroyed as well are they equal.
    EXPECT_FALSE(TypeUtility::GetTypeCmp<Everything>()(before, none));
    skin->Destroy();
    EXPECT_TRUE(TypeUtility::GetTypeCmp<Everything>()(before, none));
}

TEST_F(TypeTools, ANullAtTheTopIsLoggedAndNothingIsCopied)
{
    std::vector<std::string> logged;
    // The handler refers to the local vector, so it must be removed before the test ends.
    const auto token = Log::Received().Add([&](const std::string& text, auto&, auto) { logged.push_back(text); });
    auto tryBothWays = [&]<class T>(std::shared_ptr<T> some) {
        std::shared_ptr<T> none;
        const auto& clone = TypeUtility::GetTypeClone<std::shared_ptr<T>>();
        // Null onto null has nothing to copy and logs nothing. The next two calls have one null
        // each and log one message each, and neither pointer changes.
        clone(none, nullptr);
        clone(none, some);
        clone(some, nullptr);
        EXPECT_TRUE(some && !none);
    };
    tryBothWays(Shared(Item()));
    tryBothWays(Shared(std::vector{1}));
    EXPECT_EQ(TypeExtension::GetListElementType(TypeOf<std::shared_ptr<std::vector<Item>>>()), &TypeOf<Item>());
    EXPECT_EQ(TypeExtension::GetListElementType(TypeOf<Item>()), nullptr);
    Log::Received().Remove(token);
    // The first two messages come from the Item, the next two from the vector, which has its own
    // wording. The last is from asking an Item for its element type; the same question about a
    // vector logs nothing.
    EXPECT_THAT(logged, ElementsAre("第一个参数为class，为null，而第二个参数不为null，没法为其拷贝。",
                                    "第一个参数为class，不为null，而第二个参数为null，没法为其拷贝。",
                                    "第一个参数是null，clone没有意义！", "第二个参数是null，clone没有意义！",
                                    " GetListElementType 中传入了一个不是数组类型的type：Item"));
}

TEST_F(TypeTools, ReturningFormsAndNewValues)
{
    using Pointer = std::shared_ptr<Item>;
    const auto& fill = TypeUtility::GetTypeCloneWithReturnAndTwoParms<Pointer>();
    const Pointer source = Shared(Item{"a", 1, 2, 3});
    const Pointer target = Shared(Item{"", 0, 9});
    // The target is filled in place and returned: name, count and weight come from the source,
    // while the unlisted 9 stays. With a null target a new Item is made, whose unlisted is 0.
    EXPECT_EQ(fill(target, source), target);
    EXPECT_THAT(*target, testing::FieldsAre("a", 1, 9, 3));
    EXPECT_THAT(*fill(nullptr, source), testing::FieldsAre("a", 1, 0, 3));
    EXPECT_EQ(fill(target, nullptr), nullptr);
    EXPECT_EQ(TypeUtility::GetTypeCloneWithReturn<Pointer>()(nullptr), nullptr);
    EXPECT_NE(TypeUtility::GetTypeCloneWithReturn<Pointer>()(source), source);

    EXPECT_EQ(TypeUtility::GetTypeCloneWithReturnAndTwoParms<double>()(1, 2), 2);
    EXPECT_EQ(TypeUtility::GetTypeCloneWithReturn<Mood>()(Mood::Angry), Mood::Angry);
    EXPECT_EQ(TypeUtility::GetTypeCloneWithReturn<std::string>()("text"), "text");
    EXPECT_EQ(TypeUtility::GetTypeCloneWithReturn<Handle<GameObject>>()(object), object);

    EXPECT_EQ(TypeUtility::GetTypeCreateNewObj<float>()(), 0);
    const auto& create = TypeUtility::GetTypeCreateNewObj<Pointer>();
    const Pointer made = create();
    EXPECT_TRUE(made && made != create());
    // The same reference comes back at a second request, so a caller may keep it.
    EXPECT_EQ(&create, &TypeUtility::GetTypeCreateNewObj<Pointer>());
}

TEST_F(TypeTools, WhatCannotBeDoneIsAnError)
{
    const auto& clone = TypeUtility::GetTypeClone<Everything>();
    const auto cannotMake = ThrowsMessage<std::runtime_error>(HasSubstr("a new Fixed can't be made"));
    Everything source, target;
    source.fixed = Shared(Fixed(1));
    // The target's pointer is null, so the clone would have to make a Fixed. Once the target has
    // one of its own, the same call succeeds and sets its value to 1.
    EXPECT_THAT([&] { clone(target, source); }, cannotMake);
    EXPECT_THAT([] { TypeUtility::GetTypeCreateNewObj<std::shared_ptr<Fixed>>()(); }, cannotMake);
    EXPECT_THAT([] { TypeUtility::GetTypeCloneWithReturn<Fixed>()(Fixed(1)); }, cannotMake);
    target.fixed = Shared(Fixed(2));
    clone(target, source);
    EXPECT_EQ(target.fixed->value, 1);

    const auto ring = Shared(Everything());
    // The child's next leads back to the ring, so following the fields would never end. Both
    // functions have to throw instead.
    ring->children.emplace_back().next = ring;
    const auto circle = ThrowsMessage<std::runtime_error>(HasSubstr("circle"));
    EXPECT_THAT([&] { TypeUtility::GetTypeCmp<Everything>()(*ring, *ring); }, circle);
    EXPECT_THAT([&] { clone(target, *ring); }, circle);
    // The ring holds itself through shared pointers and would never be freed if the link weren't
    // cut.
    ring->children.clear();

    // Also at the second request: half a plan is not kept.
    struct Unknown
    {};
    EXPECT_THROW(TypeUtility::GetTypeCmp<std::vector<Unknown>>(), std::logic_error);
    EXPECT_THROW(TypeUtility::GetTypeCmp<std::vector<Unknown>>(), std::logic_error);
}

TEST(TypeKinds, AreToldApart)
{
    // Joins the answers of all seven predicates in a fixed order, so one comparison also shows
    // which of them say no.
    auto kinds = [](const TypeInfo& type) {
        using T = TypeExtension;
        return std::string(T::IsBasicType(type) ? "basic " : "") + (T::IsFloatType(type) ? "float " : "") +
               (T::IsOzmicType(type) ? "engine " : "") + (T::IsList(type) ? "list " : "") +
               (T::IsStructClass(type) ? "struct " : "") + (T::GetCurTypeEqualsMethodInfo(type) ? "equals " : "") +
               (T::GetCurTypeOpEqualMethodInfoIncludeParent(type) ? "operator " : "");
    };
    struct Heir : Ticket
    {};
    EXPECT_EQ(kinds(TypeOf<char>()), "basic ");
    EXPECT_EQ(kinds(TypeOf<double>()), "basic float ");
    EXPECT_EQ(kinds(TypeOf<Mood>()), "struct ");
    EXPECT_EQ(kinds(TypeOf<std::string>()), "operator ");
    EXPECT_EQ(kinds(TypeOf<Vector3>()), "struct operator ");
    EXPECT_EQ(kinds(TypeOf<AssetRef<Skin>>()), "engine operator ");
    EXPECT_EQ(kinds(TypeOf<std::array<Item, 2>>()), "list ");
    EXPECT_EQ(kinds(TypeOf<Ticket>()), "struct equals ");
    // Heir inherits Equals, but that takes a Ticket and not an Heir, so it isn't counted as the
    // type's own.
    EXPECT_EQ(kinds(TypeOf<Heir>()), "struct ");
    EXPECT_EQ(kinds(TypeOf<std::shared_ptr<Item>>()), "");
}

}   // namespace
