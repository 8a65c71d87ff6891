/*
 * Reads, mixes and writes fields of components that are known only by name. `Of` takes live values
 * into a set, `Blended` mixes two sets into a third, and `ApplyBlend` writes such a mix straight
 * into the live components. All three walk the flags through `ForEachFlagged`, and live fields are
 * reached through `LiveField`. A name that leads nowhere is skipped without an error, so sets and
 * flags needn't match.
 */
#include "effects/image/grading/volume_effect.h"

#include "effects/image/grading/color_effect.h"

namespace effects {

namespace {

/// A field of a component, found by their names.
struct LiveField
{
    // Goes from the class name to the class, to the object's component of that class, and to its
    // field. Where a step fails, `field` stays null, and `Read` and `Write` then do nothing.
    LiveField(const GameObject& object, const std::string& componentName, const std::string& fieldName)
    {
        const ClassInfo* type = Registry::Instance().Find(componentName);
        if ((component = type ? object.Get(*type) : nullptr))
            std::tie(owner, field) = component->Class().FindField(fieldName);
    }

    /// False when there is no such field, or it is of a kind that can't be blended.
    bool Read(VolumeEffectField& into) const
    {
        const Value value = field ? GetField(*owner, *field, component) : Value();
        if (const auto* number = std::get_if<double>(&value.data)) {
            into.valueSingle = static_cast<float>(*number);
        } else if (const auto* flag = std::get_if<bool>(&value.data)) {
            into.valueBoolean = *flag;
        } else if (const auto* vector = std::get_if<Value::Components>(&value.data)) {
            // Fills all three vectors whatever the size, so the reader needn't know it: (1, 2, 3,
            // 4) also leaves (1, 2, 3) and (1, 2).
            const Vector4& v = into.valueVector4 = vector->value;
            into.valueVector3 = {v.x, v.y, v.z};
            into.valueVector2 = {v.x, v.y};
        } else if (const Color* color = ColorIn(value)) {
            into.valueColor = *color;
        } else {
            return false;
        }
        return true;
    }

    // The kind of the live field picks which of the stored values is taken; `fieldType` has no
    // say. A field of another kind stays as it is.
    void Write(const VolumeEffectField& from) const
    {
        Value value = field ? GetField(*owner, *field, component) : Value();   // for its kind
        if (std::holds_alternative<double>(value.data)) {
            value = from.valueSingle;
        } else if (std::holds_alternative<bool>(value.data)) {
            value = from.valueBoolean;
        } else if (auto* vector = std::get_if<Value::Components>(&value.data)) {
            const Vector2& two = from.valueVector2;
            const Vector3& three = from.valueVector3;
            // Only the numbers are replaced, and the size stays that of the live field. With size
            // 2 and a `valueVector2` of (3, 4), the result is (3, 4, 0, 0).
            vector->value = vector->size == 2   ? Vector4{two.x, two.y, 0, 0}
                            : vector->size == 3 ? Vector4{three.x, three.y, three.z, 0}
                                                : from.valueVector4;
        } else if (Color* color = ColorIn(value)) {
            *color = from.valueColor;
        } else {
            return;
        }
        SetField(*owner, *field, component, value);
    }

    // A colour sits behind an object reference, not in the value itself. The pointer isn't const,
    // because `Write` changes the colour through it. Null means that the value is no colour.
    static Color* ColorIn(const Value& value)
    {
        const auto* object = std::get_if<ObjectRef>(&value.data);
        return object ? object->As<Color>() : nullptr;
    }

    Component* component = nullptr;
    const ClassInfo* owner = nullptr;
    const Field* field = nullptr;
};

/// Calls `visit(componentName, fieldName)`.
template <class Visit>
void ForEachFlagged(const VolumeEffectFlags& flags, Visit visit)
{
    // Both flags must be on: a component that is switched off silences its fields, whatever their
    // own flags say.
    for (const VolumeEffectComponentFlags& component : flags.components) {
        for (const VolumeEffectFieldFlags& field : component.componentFields) {
            if (component.blendFlag && field.blendFlag)
                visit(component.componentName, field.fieldName);
        }
    }
}

// The first match of each name wins. The pointer leads into the set, so it holds only while the
// set's lists don't change.
const VolumeEffectField* FindInSet(const VolumeEffect& set, const std::string& componentName,
                                   const std::string& fieldName)
{
    const auto component = std::ranges::find(set.components, componentName, &VolumeEffectComponent::componentName);
    if (component == set.components.end())
        return nullptr;
    const auto field = std::ranges::find(component->fields, fieldName, &VolumeEffectField::fieldName);
    return field == component->fields.end() ? nullptr : &*field;
}

void AddToSet(VolumeEffect& set, const std::string& componentName, const std::string& fieldName,
              VolumeEffectField field)
{
    // Looks at the last component only, which is enough because `ForEachFlagged` gives the fields
    // of one component in a row. Flags for A.x, A.y and B.z make two entries, A with two fields
    // and B with one.
    if (set.components.empty() || set.components.back().componentName != componentName)
        set.components.push_back({componentName, {}});
    field.fieldName = fieldName;
    set.components.back().fields.push_back(std::move(field));
}

/// The values alone, without the names.
VolumeEffectField BlendedValues(const VolumeEffectField& a, const VolumeEffectField& b, float t)
{
    // Every kind is mixed, as the set doesn't know which one counts; `Write` chooses later. From 2
    // to 6 with t = 0.25 the number becomes 3, and t = 1.5 counts as 1. The flag is the exception:
    // it is b's even at t = 0.
    t = Clamp01(t);
    VolumeEffectField blend;
    blend.valueSingle = Lerp(a.valueSingle, b.valueSingle, t);
    blend.valueColor = Lerp(a.valueColor, b.valueColor, t);
    blend.valueBoolean = b.valueBoolean;
    blend.valueVector2 = a.valueVector2 * (1 - t) + b.valueVector2 * t;
    blend.valueVector3 = a.valueVector3 * (1 - t) + b.valueVector3 * t;
    blend.valueVector4 = a.valueVector4 * (1 - t) + b.valueVector4 * t;
    return blend;
}

}   // namespace

void VolumeEffectFieldFlags::Describe(ClassRecord<VolumeEffectFieldFlags>& c)
{
    c.Name("VolumeEffectFieldFlags", "TessaryColor.VolumeEffectFieldFlags").Value().Constructor<>();
    c.Field("fieldName", &VolumeEffectFieldFlags::fieldName);
    c.Field("fieldType", &VolumeEffectFieldFlags::fieldType);
    c.Field("blendFlag", &VolumeEffectFieldFlags::blendFlag);
}

void VolumeEffectComponentFlags::Describe(ClassRecord<VolumeEffectComponentFlags>& c)
{
    c.Name("VolumeEffectComponentFlags", "TessaryColor.VolumeEffectComponentFlags").Value().Constructor<>();
    c.Field("componentName", &VolumeEffectComponentFlags::componentName);
    c.Field("componentFields", &VolumeEffectComponentFlags::componentFields);
    c.Field("blendFlag", &VolumeEffectComponentFlags::blendFlag);
}

void VolumeEffectFlags::Describe(ClassRecord<VolumeEffectFlags>& c)
{
    c.Name("VolumeEffectFlags", "TessaryColor.VolumeEffectFlags").Value().Constructor<>();
    c.Field("components", &VolumeEffectFlags::components);
}

void VolumeEffectField::Describe(ClassRecord<VolumeEffectField>& c)
{
    c.Name("VolumeEffectField", "TessaryColor.VolumeEffectField").Value().Constructor<>();
    c.Field("fieldName", &VolumeEffectField::fieldName);
    c.Field("fieldType", &VolumeEffectField::fieldType);
    c.Field("valueSingle", &VolumeEffectField::valueSingle);
    c.Field("valueColor", &VolumeEffectField::valueColor);
    c.Field("valueBoolean", &VolumeEffectField::valueBoolean);
    c.Field("valueVector2", &VolumeEffectField::valueVector2);
    c.Field("valueVector3", &VolumeEffectField::valueVector3);
    c.Field("valueVector4", &VolumeEffectField::valueVector4);
}

void VolumeEffectComponent::Describe(ClassRecord<VolumeEffectComponent>& c)
{
    c.Name("VolumeEffectComponent", "TessaryColor.VolumeEffectComponent").Value().Constructor<>();
    c.Field("componentName", &VolumeEffectComponent::componentName);
    c.Field("fields", &VolumeEffectComponent::fields);
}

void VolumeEffect::Describe(ClassRecord<VolumeEffect>& c)
{
    c.Name("VolumeEffect", "TessaryColor.VolumeEffect").Value().Constructor<>();
    c.Field("gameObject", &VolumeEffect::gameObject);
    c.Field("components", &VolumeEffect::components);
}

void VolumeEffectContainer::Describe(ClassRecord<VolumeEffectContainer>& c)
{
    c.Name("VolumeEffectContainer", "TessaryColor.VolumeEffectContainer").Value().Constructor<>();
    c.Field("volumes", &VolumeEffectContainer::volumes);
}

VolumeEffect VolumeEffect::Of(TessaryColorBase& owner)
{
    VolumeEffect set{&owner, {}};
    ForEachFlagged(owner.EffectFlags, [&](const std::string& component, const std::string& field) {
        // A fresh `value` for each field, so nothing carries over from the one before. What can't
        // be read is left out of the set.
        if (VolumeEffectField value; LiveField(owner.Object(), component, field).Read(value))
            AddToSet(set, component, field, std::move(value));
    });
    return set;
}

VolumeEffect VolumeEffect::Blended(const VolumeEffect& other, float t, const VolumeEffectFlags& flags) const
{
    // The result belongs to the component of this set, not to that of the other.
    VolumeEffect set{gameObject, {}};
    ForEachFlagged(flags, [&](const std::string& component, const std::string& field) {
        const VolumeEffectField *from = FindInSet(*this, component, field), *to = FindInSet(other, component, field);
        // A field that only one set holds has nothing to blend with, so it is left out.
        if (from && to)
            AddToSet(set, component, field, BlendedValues(*from, *to, t));
    });
    return set;
}

// Works like `Blended`, but with the owner's own flags and without building a set. A field that
// either set lacks keeps its live value. `owner` is const, yet the components beside it are
// changed.
void VolumeEffect::ApplyBlend(const VolumeEffect& other, float t, const TessaryColorBase& owner) const
{
    ForEachFlagged(owner.EffectFlags, [&](const std::string& component, const std::string& field) {
        const VolumeEffectField *from = FindInSet(*this, component, field), *to = FindInSet(other, component, field);
        if (from && to)
            LiveField(owner.Object(), component, field).Write(BlendedValues(*from, *to, t));
    });
}

// One walk serves both searches. An exact match returns at once, even after a shared one was seen;
// otherwise the first shared one is kept. With sets for a twin, another twin and the owner itself,
// the third is returned. The pointer leads into `volumes` and holds only while that list doesn't
// change.
const VolumeEffect* VolumeEffectContainer::Find(const TessaryColorBase& owner) const
{
    const VolumeEffect* shared = nullptr;
    for (const VolumeEffect& set : volumes) {
        if (set.gameObject.Get() == &owner)
            return &set;
        // The handle may be null, so it is tested before its ID is read.
        if (!shared && set.gameObject && set.gameObject->sharedInstanceID == owner.sharedInstanceID)
            shared = &set;
    }
    return shared;
}

}   // namespace effects
