#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// A list that can be asked for any index: damaged input makes the readers ask past the end.
template <class T> class CAutoBuffer {
public:
    void Add(T value) { m_Items.push_back(std::move(value)); }
    void Clear() { m_Items.clear(); }
    std::size_t GetCount() const { return m_Items.size(); }

    // Past the end a text reads as empty, and a record as null.
    auto GetAt(std::size_t index) const {
        if constexpr (std::is_same_v<T, std::string>)
            return index < m_Items.size() ? m_Items[index] : std::string();
        else
            return index < m_Items.size() ? &m_Items[index] : nullptr;
    }

    auto begin() { return m_Items.begin(); }
    auto end() { return m_Items.end(); }
    auto begin() const { return m_Items.begin(); }
    auto end() const { return m_Items.end(); }

private:
    std::vector<T> m_Items;
};

// The pieces between separator characters; runs of separators leave no empty pieces.
CAutoBuffer<std::string> SplitText(std::string_view text, std::string_view separators);
