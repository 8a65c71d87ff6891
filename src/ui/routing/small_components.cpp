#include "ui/routing/small_components.h"

#include "engine/core/frame.h"

namespace ui {

void InputFieldExtend::Describe(ClassRecord<InputFieldExtend>& c)
{
    c.Field("input", &InputFieldExtend::input);
    c.Method("RegisterCommitCallback", &InputFieldExtend::RegisterCommitCallback);
}

void InputFieldExtend::Start()
{
    if (!input)
        input = Object().Get<InputField>();
    if (!input)
        throw std::runtime_error("InputFieldExtend: an input field was expected on " + Object().Name());
    input->onEndEdit->Add([self = Handle(this)](const std::string& text) {
        if (self)
            self->commitCallback.CallOnce(self->input, text);
    });
}

void InputFieldExtend::Destroyed()
{
    if (input)
        input->onEndEdit->Clear();
    commitCallback.unRef();
}

void UIDelayNotify::Describe(ClassRecord<UIDelayNotify>& c)
{
    c.Field("waitFrames", &UIDelayNotify::waitFrames);
    c.Field("onFinished", &UIDelayNotify::onFinished);
    c.Method("BeginInvoke", &UIDelayNotify::BeginInvoke);
}

void UIDelayNotify::Late(float)
{
    if (m_invokeCount == 0 || m_waitedFrames++ < waitFrames)
        return;
    --m_invokeCount;
    m_waitedFrames = 0;
    onFinished.Execute();
}

void UIActivator::Describe(ClassRecord<UIActivator>& c)
{
    c.Field("anyOf", &UIActivator::anyOf);
    c.Field("objects", &UIActivator::objects);
    c.Field("whenHidden", &UIActivator::whenHidden);
    c.Field("targets", &UIActivator::targets);
    c.Property("State", &UIActivator::State);
}

bool UIActivator::State()
{
    if (std::exchange(mUpdateFrame, Frame::Number()) == Frame::Number())
        return mLastState;
    const bool state = mLastState = Evaluate();
    // By index: switching an object may run scripts, which may set another list.
    for (std::size_t i = 0; i < targets.size(); ++i) {
        if (GameObject* target = targets[i].Get())
            target->SetActive(state);
    }
    return state;
}

bool UIActivator::Evaluate()
{
    if (!objects)
        return Object().IsActiveSelf();
    if (!std::exchange(mInited, true)) {
        for (const Handle<GameObject>& source : *objects)
            objectActivators.push_back(source ? source->Get<UIActivator>() : nullptr);
    }
    bool any = false;
    bool all = true;
    for (std::size_t i = 0; objects && i < objects->size(); ++i) {
        const GameObject* source = (*objects)[i].Get();
        if (!source)
            continue;
        UIActivator* activator = i < objectActivators.size() ? objectActivators[i].Get() : nullptr;
        const bool counts = (activator ? activator->State() : source->IsActiveSelf()) != whenHidden;
        any |= counts;
        all &= counts;
    }
    return anyOf ? any : all;
}

void CommonTips::Describe(ClassRecord<CommonTips>& c)
{
    c.Field("tips_string", &CommonTips::tips_string);
    c.Method("GetTipsString", [](CommonTips& self) { return self.tips_string; });
}

void UIUserData::Describe(ClassRecord<UIUserData>& c)
{
    c.Field("data", &UIUserData::data);
    c.Method("GetData", &UIUserData::GetData);
}

void UIUserData::DescribeObjectMembers(ClassRecord<GameObject>& c)
{
    auto set = [](GameObject& object, std::string text) { object.GetOrAdd<UIUserData>().data = std::move(text); };
    auto get = [](GameObject& object) {
        const UIUserData* holder = object.Get<UIUserData>();
        return holder ? holder->GetData() : "";
    };
    c.Method("SetUIUserData", set, Self::Lookup);
    c.Method("GetUIUserData", get, Self::Lookup);
}

std::string UIUserData::GetData() const
{
    if (const auto* text = std::get_if<std::string>(&data.data))
        return *text;
    if (const auto* number = std::get_if<double>(&data.data))
        return ToText(*number);
    if (const auto* flag = std::get_if<bool>(&data.data))
        return *flag ? "True" : "False";
    if (const auto* vector = std::get_if<Value::Components>(&data.data))
        return ToText(vector->value);
    if (const auto* object = std::get_if<ObjectRef>(&data.data); object && *object)
        return object->As<EngineObject>() ? ToText(object->As<EngineObject>()) : object->Class()->Name();
    return {};
}

}   // namespace ui
