#pragma once

#include <utility>

namespace engine {

/// Gives a variable another value for as long as this lives.
template <class T>
class Meanwhile
{
public:
    Meanwhile(T& variable, T value) : m_variable(variable), m_before(std::exchange(variable, value)) {}
    Meanwhile(const Meanwhile&) = delete;
    ~Meanwhile() { m_variable = m_before; }

private:
    T& m_variable;
    T m_before;
};

}   // namespace engine
