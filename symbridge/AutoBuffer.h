#pragma once

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

// A list that accepts any index, because damaged input files make the readers ask for items after its end.
template <class T> class CAutoBuffer {
public:
    void Add(T value) { m_Items.push_back(std::move(value)); }
    void Clear() { m_Items.clear(); }
    std::size_t GetCount() const { return m_Items.size(); }

    // Returns a copy if the items are texts, else a pointer to the item. Returns "" or null if the index is
    // too large.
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

// Returns the parts of a text between the separator characters. Consecutive separators are treated as one, so
// no part is empty.
CAutoBuffer<std::string> SplitText(std::string_view text, std::string_view separators);
