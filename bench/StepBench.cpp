// How long one step takes with every panel in view, from the key press to the painted window. It must stay
// below 16 ms, one picture of a 60 Hz screen.
#include "ide/chip/ChipProperty.h"
#include "tests/ide/IdeTest.h"

#include <benchmark/benchmark.h>

namespace {

class TBench : public IdeTest {
public:
    TBench() {
        Chip.Load(PROGRAM_FOLDER "/ChipList/Brant02.ic");
        Window->resize(1900, 1000);
        Window->show();
        for (QAction *panel : {Window->MainMenu_ViewMemoryWindow, Window->MainMenu_ViewRegistersViewer,
                               Window->MainMenu_ViewASMFPlane1, Window->MainMenu_ViewICEStatusStack})
            panel->trigger();
        Window->AttachRegisterViews(&Chip);
        Window->InitMemoryPanels();
        Window->FillIceStatusList();
        Window->InitStackPanel();
        QCoreApplication::processEvents();
    }
    ~TBench() override { Window->AttachRegisterViews(nullptr); }
    void TestBody() override {}
    using IdeTest::Window;

    TChipProperty Chip;
};

} // namespace

static void Refresh(benchmark::State &state) {
    TBench bench;
    int value = 0;
    for (auto _ : state) {
        auto &images = bench.Window->m_RamImages;
        images.FPlane[3]++;
        images.FPlane[0x83]++;
        images.RPlane[3]++;
        images.FPlane[0x25] = ++value;
        bench.Window->ShowMemory();
        SimRegisterState registers;
        registers.PC = value;
        bench.Window->ShowRegisterState(registers);
        if (state.range(0)) QCoreApplication::processEvents();
    }
    if (getenv("PICTURE")) bench.Window->grab().save("/tmp/step.png");
}
BENCHMARK(Refresh)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

int main(int argc, char **argv) {
    benchmark::Initialize(&argc, argv);
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
