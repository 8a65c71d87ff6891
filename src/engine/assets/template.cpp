#include "engine/assets/template.h"

#include "engine/assets/kept_component.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"

#include <unordered_map>

namespace engine {

namespace {

/// An object of a template that is being built, with its components in the order of the file; null for what can't be.
struct Part
{
    GameObject* object;
    int depth;   // below the top
    std::vector<Component*> components;
};

/// No template goes as deep as this, but a damaged file might, and whoever walks down the objects with it.
constexpr int deepestObject = 200;

/// The values of a file, in which a number stands for an object of the same template.
class PartValues final : public RelayArguments
{
public:
    PartValues(Arguments& in, const std::vector<Part>& parts) : RelayArguments(in), m_parts(parts) {}

    const ObjectRef* Object(int position, const ClassInfo& wanted) override
    {
        ValueKind kind = Kind(position);
        if (kind == ValueKind::List || kind == ValueKind::Record)
            return MakeValue(position, wanted);   // its fields may refer to objects, too
        if (kind != ValueKind::Number)
            return RelayArguments::Object(position, wanted);

        auto number = Narrow<std::size_t>(Number(position));
        if (number < 1 || number > m_parts.size())
            throw std::invalid_argument("there is no object " + std::to_string(number));
        GameObject& object = *m_parts[number - 1].object;
        if (&wanted == &AnyClass() || object.Class().IsA(wanted))
            return Keep(ObjectRef::Weak(&object));
        if (Component* component = object.Get(wanted))
            return Keep(ObjectRef::Weak(component));
        throw std::invalid_argument("a " + wanted.Name() + " was expected, " + object.Name() + " has none");
    }

private:
    const std::vector<Part>& m_parts;
};

/// A field of the record at `record`, or `absent`.
template <class T>
T Get(Arguments& in, int record, const char* name, T absent = {})
{
    int position = in.Enter(record, name);
    T value = in.Kind(position) <= ValueKind::Nil ? absent : Marshal<T>::Read(in, position);
    in.Leave();
    return value;
}

/// Calls `visit` with the position of each element of a list in the record.
template <class F>
void ForEach(Arguments& in, int record, const char* name, F visit)
{
    int list = in.Enter(record, name);
    for (int i = 1, length = in.Length(list); i <= length; ++i) {
        visit(in.Enter(list, i));
        in.Leave();
    }
    in.Leave();
}

const ClassInfo& ClassNamed(const std::string& name)
{
    const ClassInfo* type = Registry::Instance().Find(name);
    if (!type)
        throw std::invalid_argument("there is no class " + name);
    return *type;
}

/// Without an object: the fields of the class as a whole. Throws at the end, when all that can be set is set.
void SetStoredFields(const ClassInfo& type, void* object, Arguments& in, int record)
{
    std::string unknown = SetFields(type, object, in, in.Enter(record, "fields"));
    in.Leave();
    if (object)
        type.AfterLoad(object);
    if (!unknown.empty())
        throw std::invalid_argument("there is no field " + unknown);
}

/// The templates that are built, by their top objects.
std::unordered_map<Handle<GameObject>, Handle<Template>>& TemplatesByRoot()
{
    static auto& templates = *new std::unordered_map<Handle<GameObject>, Handle<Template>>;
    return templates;
}

}   // namespace

Template* TemplateOf(const GameObject& object)
{
    const auto found = TemplatesByRoot().find(&object.Transform().Root().Object());
    return found == TemplatesByRoot().end() ? nullptr : found->second.Get();
}

void Template::Build(Arguments& in, int position)
{
    auto attempt = [&](const std::string& what, auto work) {
        try {
            work();
        } catch (const std::exception& exception) {
            Log::Error("template " + Name() + ": " + what + ": " + exception.what());
        }
    };

    std::vector<Part> parts;
    ForEach(in, position, "objects", [&](int record) {
        auto parent = Get<std::size_t>(in, record, "parent");
        Part* above = parent >= 1 && parent <= parts.size() ? &parts[parent - 1] : nullptr;
        if (above && above->depth == deepestObject)
            throw std::runtime_error("more than 200 objects lie below each other");
        GameObject& object = Scene::BuildDormant(Get<std::string>(in, record, "name"), above ? above->object : nullptr);
        if (!above)
            m_roots.push_back(&object);
        object.SetActive(Get(in, record, "active", true));
        object.SetTag(Get<std::string>(in, record, "tag"));
        object.SetLayer(Get<int>(in, record, "layer"));
        object.Transform().SetLocalPosition(Get<Vector3>(in, record, "position"));
        object.Transform().SetLocalEulerAngles(Get<Vector3>(in, record, "rotation"));
        object.Transform().SetLocalScale(Get(in, record, "scale", Vector3::One()));

        Part& part = parts.emplace_back(Part{&object, above ? above->depth + 1 : 0, {}});
        ForEach(in, record, "components", [&](int component) {
            Component*& made = part.components.emplace_back();
            attempt(object.Name(), [&] { made = &object.Add(ClassNamed(Get<std::string>(in, component, "class"))); });
        });
    });

    // All objects and components stand before the first field refers to one.
    PartValues values(in, parts);
    std::size_t next = 0;
    ForEach(values, position, "objects", [&](int record) {
        Part& part = parts[next++];
        std::size_t place = 0;
        ForEach(values, record, "components", [&](int component) {
            Component* made = part.components[place++];
            if (!made)
                return;
            const ClassInfo& type = made->Class();
            attempt(part.object->Name() + ": " + type.Name(), [&] { SetStoredFields(type, made, values, component); });
        });
    });
    ForEach(values, position, "settings", [&](int record) {
        auto className = Get<std::string>(values, record, "class");
        attempt(className, [&] { SetStoredFields(ClassNamed(className), nullptr, values, record); });
    });
    // Last, so that no field of a template keeps that template loaded.
    for (const Handle<GameObject>& root : m_roots)
        TemplatesByRoot()[root] = this;
}

std::vector<GameObject*> Template::Take()
{
    std::vector<GameObject*> objects;
    for (const Handle<GameObject>& root : std::exchange(m_roots, {})) {
        TemplatesByRoot().erase(root);
        if (root)
            objects.push_back(root.Get());
    }
    Destroy();
    return objects;
}

const ObjectRef* Template::StandIn(const ClassInfo& wanted) const
{
    if (&wanted != &ClassOf<GameObject>() || !Root())
        return nullptr;
    m_standIn = ObjectRef::Weak(Root());
    return &m_standIn;
}

void Template::VisitComponents(const std::function<void(Component&)>& visit) const
{
    for (const Handle<GameObject>& root : m_roots) {
        if (root)
            root->VisitInChildren(ClassOf<Component>(), true, visit);
    }
}

void Template::Release()
{
    for (const Handle<GameObject>& root : std::exchange(m_roots, {})) {
        TemplatesByRoot().erase(root);
        DestroyNow(root.Get());
    }
}

StoredObject Marshal<StoredObject>::Read(Arguments& in, int position)
{
    const ObjectRef* object = in.Object(position, AnyClass());
    if (Template* stored = object ? object->As<Template>() : nullptr)
        return AssetRef<Template>(stored);
    return in.Read<GameObject*>(position);
}

void Marshal<StoredObject>::Push(Results& out, const StoredObject& value)
{
    if (value.m_template)
        out.Push(value.m_template);
    else
        out.Push(value.m_object);
}

bool LoadScene(std::string_view name)
{
    AssetRef<Template> scene = Resources::Load<Template>("scenes/" + std::string(name));
    if (!scene) {
        Log::Error("there is no scene " + std::string(name));
        return false;
    }
    Scene::Clear();
    Scene::Wake(scene->Take());
    return true;
}

}   // namespace engine
