/*
 * Looks up described classes and their members, and builds the references through which objects
 * are passed. Lookups start at a class and climb its parents, whereas visits and load or store
 * hooks run from the root down. The registry files each class by name once its description is
 * complete and refuses duplicates. An ObjectRef joins an address and a class with a holder that is
 * weak, counted or shared.
 */
#include "engine/core/classes/class_info.h"

#include "engine/core/classes/stand_in.h"

namespace engine {

// Recognized by its address alone, so it must be the same object on every call.
const ClassInfo& AnyClass()
{
    static const ClassInfo any;
    return any;
}

const Member* ClassInfo::FindOwn(std::string_view name) const
{
    for (const Member& member : m_members) {
        if (member.name == name)
            return &member;
    }
    return nullptr;
}

// The class's own members come first, so one of the same name hides its parent's.
const Member* ClassInfo::FindMember(std::string_view name) const
{
    const Member* own = FindOwn(name);
    return own || !m_parent ? own : m_parent->FindMember(name);
}

std::pair<const ClassInfo*, const Field*> ClassInfo::FindField(std::string_view name) const
{
    for (const ClassInfo* c = this; c; c = c->m_parent) {
        for (const Field& field : c->m_fields) {
            // The class is returned too, because the field's getter and setter are indexes into
            // that class's own members.
            if (field.name == name)
                return {c, &field};
        }
    }
    return {};
}

void ClassInfo::ForEachField(const std::function<void(const ClassInfo&, const Field&)>& visit) const
{
    // Parents go first, so a derived class's hook can build on what its parent has already
    // restored.
    if (m_parent)
        m_parent->ForEachField(visit);
    for (const Field& field : m_fields)
        visit(*this, field);
}

void ClassInfo::AfterLoad(void* object) const
{
    if (m_parent)
        m_parent->AfterLoad(object);
    if (m_afterLoad)
        m_afterLoad(object);
}

void ClassInfo::BeforeStore(void* object) const
{
    if (m_parent)
        m_parent->BeforeStore(object);
    if (m_beforeStore)
        m_beforeStore(object);
}

Member& ClassInfo::Add(Member member)
{
    // Only this class's own members count as duplicates. A parent may have the same name, which is
    // how a member is overridden.
    if (FindOwn(member.name))
        throw std::logic_error("class " + m_name + ": its member " + member.name + " is described twice");
    member.owner = this;
    return m_members.emplace_back(std::move(member));
}

Registry& Registry::Instance()
{
    static Registry registry;
    return registry;
}

void Registry::CheckOpen(const ClassInfo& info, const std::string& name, bool isNew) const
{
    // A class becomes described in Enter, after its description has succeeded.
    if (info.m_described && isNew)
        throw std::logic_error("class " + name + " is described twice");
    if (!info.m_described && !isNew)
        throw std::logic_error("class " + name + " is extended before it is described");
    if (m_closed)
        throw std::logic_error("class " + name + " is described after the scripts have begun");
}

void Registry::Enter(ClassInfo& info)
{
    // Checked before anything is changed, so a refused class leaves the registry as it was.
    if (m_byName.contains(info.m_name))
        throw std::logic_error("two classes are named " + info.m_name);
    info.m_described = true;
    m_classes.push_back(&info);
    m_byName[info.m_name] = &info;
    m_byName[info.m_fullName] = &info;
}

const ClassInfo* Registry::Find(std::string_view name) const
{
    auto found = m_byName.find(name);
    return found == m_byName.end() ? nullptr : found->second;
}

const ClassInfo* Registry::Find(std::type_index type) const
{
    auto found = m_byType.find(type);
    return found == m_byType.end() ? nullptr : found->second;
}

const ObjectRef* ObjectRef::Serving(const ClassInfo& wanted) const
{
    // AnyClass is compared first, as it is no ancestor that IsA could find.
    if (&wanted == &AnyClass() || m_class->IsA(wanted))
        return this;
    const auto* asset = std::get_if<AssetRef<Asset>>(&m_holder);
    return asset && *asset ? (*asset)->StandIn(wanted) : FindStandIn(*this, wanted);
}

bool ObjectRef::IsSame(const ObjectRef& other) const
{
    // An object and its first field can share an address. Their root classes tell them apart.
    return m_object == other.m_object && &m_class->Root() == &other.m_class->Root();
}

ObjectRef ObjectRef::Weak(EngineObject* object)
{
    ObjectRef ref;
    if (object) {
        // The class comes from the object itself, so a pointer to a base still gives the actual
        // class.
        ref.m_class = &object->Class();
        ref.m_object = object;
        ref.m_holder = Handle<EngineObject>(object);
    }
    return ref;
}

ObjectRef ObjectRef::Counted(AssetRef<Asset> asset)
{
    ObjectRef ref;
    // The bare pointer is taken before the reference is moved into the holder.
    if (Asset* object = asset.Get()) {
        ref.m_class = &object->Class();
        ref.m_object = object;
        ref.m_holder = std::move(asset);
    }
    return ref;
}

ObjectRef ObjectRef::Shared(const ClassInfo& type, std::shared_ptr<void> object)
{
    ObjectRef ref;
    ref.m_class = &type;
    // Read before the move below, which leaves the pointer empty.
    ref.m_object = object.get();
    ref.m_holder = std::move(object);
    return ref;
}

}   // namespace engine
