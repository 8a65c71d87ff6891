#include "engine/device/android.h"

#include "engine/core/jobs/threads.h"
#include "engine/core/scene/scene.h"

#include <cassert>

namespace engine {

namespace {

Android::Side& CurrentSide()
{
    static Android::Side& side = *new Android::Side;
    return side;
}

}   // namespace

Value Android::Call(const AndroidCall& call)
{
    assert(MainThread::IsCurrent());
    return CurrentSide() ? CurrentSide()(call) : Value();
}

void Android::SendMessage(std::string object, std::string method, std::string text)
{
    MainThread::Post([object = std::move(object), method = std::move(method), value = Value(std::move(text))] {
        if (GameObject* receiver = Scene::Find(object))
            receiver->SendMessage(method, {&value, 1});
    });
}

void Android::SetSide(Side side)
{
    CurrentSide() = std::move(side);
}

AndroidRecorder::AndroidRecorder()
{
    Android::SetSide([this](const AndroidCall& call) {
        m_calls.push_back(call);
        auto answer = answers.find(call.name);
        return answer == answers.end() ? Value() : answer->second;
    });
}

AndroidRecorder::~AndroidRecorder()
{
    Android::SetSide({});
}

}   // namespace engine
