#include "segmira/Panel.h"

#include <algorithm>
#include <limits>
#include <numeric>

static int16_t Limited(int value) {
    using T = std::numeric_limits<int16_t>;
    return int16_t(std::clamp<int>(value, T::min(), T::max()));
}

void PanelComponent::MoveBy(QPoint distance) {
    X = Limited(X + distance.x());
    Y = Limited(Y + distance.y());
}

// The order of components with the same SEG and COM lines depends on this algorithm, and so does the content
// of the saved files. So do not replace it with std::sort() or std::stable_sort().
void TPanel::Sort() {
    std::vector<int> order(Components.size());
    std::iota(order.begin(), order.end(), 0);
    const auto at = [&](size_t i) -> const PanelComponent & { return Components[order[i]]; };
    for (size_t i = 0; i < order.size(); ++i)
        for (size_t j = i + 1; j < order.size(); ++j)
            if (at(i).Seg > at(j).Seg) std::swap(order[i], order[j]);
    for (size_t i = 0; i < order.size(); ++i)
        for (size_t j = i + 1; j < order.size() && at(j).Seg == at(i).Seg; ++j)
            if (at(i).Com > at(j).Com) std::swap(order[i], order[j]);

    std::vector<PanelComponent> sorted;
    for (int i : order)
        sorted.push_back(Components[i]);
    if (!order.empty()) Selected = int(std::find(order.begin(), order.end(), Selected) - order.begin());
    Components = std::move(sorted);
}

TMessageBox TooManyComponents() {
    return {" ", QString("The LCD panel quantities can't great than %1 ").arg(TPanel::MaxComponents)};
}
