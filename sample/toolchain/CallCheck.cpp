#include "sample/toolchain/CallCheck.h"

#include <algorithm>

#include "sample/toolchain/Labels.h"
#include "tools/common/Text.h"

namespace {

// The value of TRoutine::variableMemory for the runtime routines of "*", "/" and "%", which share the memory
// for their operands.
const std::string Operators = "operators";
constexpr int ProgramCounterLow = 2; // low byte of the program counter

// Follows a program from its start or from the entry of an interrupt, through every path that it may take.
class TWalk {
public:
    // "always" has a bit for each interrupt that may occur at any time. "enabling" contains the interrupt
    // enable bits that each interrupt's own code may set.
    TWalk(const TLinkedProgram &program, int always, const std::map<int, int> &enabling)
        : m_Program(program), m_Always(always), m_Enabling(enabling) {}

    // Shows whose values W and the flags may contain while an interrupt is being handled:
    // - Program: the values of the interrupted program, which must be saved first.
    // - Interrupt: the interrupt's own values, after those of the program have been saved.
    // Neither bit is set where this does not matter, for example in the main program.
    enum TOwner { Program = 1, Interrupt = 2 };
    // The state in which a routine is entered.
    struct TEntry {
        int address = 0;
        int enabled = 0; // interrupt enable bits that may be set
        int owners = 0;  // values of TOwner
        auto operator<=>(const TEntry &) const = default;
    };
    // The deepest chain of calls that begins in a routine.
    struct TDeepest {
        int levels = -1;  // levels of the return stack that the chain needs; -1: there is no such chain
        int call = 0;     // address of the first call in the chain
        TEntry next = {}; // the routine that this call enters
    };
    // What a routine does after it has been entered in a certain state.
    struct TReach {
        int enabled = 0, owners = 0; // the state in which it returns
        bool returns = false, endsInterrupt = false;
        int interrupts = 0; // interrupts that may occur while the routine is running
        // [0] is the deepest chain of all, [1 + i] the deepest chain while interrupt i may occur.
        std::vector<TDeepest> deepest;
        // The address of the first instruction that destroys the program's W or flags, followed by the
        // addresses of the calls through which this instruction is reached.
        std::vector<int> damage;

        void NoteDamage(std::vector<int> calls) {
            if (damage.empty() || calls.back() < damage.back()) damage = std::move(calls);
        }
    };
    // Follows a routine and all routines that it calls. The results for each entry are kept in m_Known.
    const TReach &Follow(const TEntry &entry);
    static TEntry OfInterrupt(const TInterrupt &interrupt) { return {interrupt.entry, 0, Program}; }

    struct TUse {
        int interrupts = 0; // interrupts that may occur while the routine is running
        int call = 0;       // address of a call or jump that enters the routine
    };
    // These functions describe the deepest chain of calls. "kind" is an index in TReach::deepest.
    int Levels(const TEntry &entry, std::size_t kind) const { return m_Known.at(entry).deepest[kind].levels; }
    std::vector<int> CallsTo(TEntry entry, std::size_t kind) const;
    std::string Names(const TEntry &entry, std::size_t kind) const;

    std::string NameOf(int entry) const;
    std::vector<int> DamageInC(const TEntry &entry) const;

    std::map<int, TUse> routines; // routines that may run, by address
    std::set<int> visited;
    int interrupts = 0; // interrupts that may occur somewhere in the program
    std::vector<TCallWarning> recursions;

private:
    struct TState {
        int enabled; // interrupt enable bits that may be set
        int owners;
        int w; // the number in W; -1: unknown
        bool operator==(const TState &) const = default;
    };
    int PossibleInterrupts(int &enabled) const;
    TState StateAfter(const TLinkedProgram::TStep &step, TState state) const;
    const TLinkedProgram::TRoutine *RoutineAt(int address) const {
        const auto found = m_Program.routines.find(address);
        return found == m_Program.routines.end() ? nullptr : &found->second;
    }
    void Use(int entry, int interrupts, int call) {
        TUse &use = routines.try_emplace(entry, 0, call).first->second;
        use.interrupts |= interrupts;
    }
    int RoutineOfEntry(int entry) const;
    bool IsTableRow(int address) const; // true if its instruction can be part of a jump table
    const TReach &Call(int address, const TEntry &target, TReach &reach);
    int OwnerAfterCall(int routine) const;
    void AddRecursion(int call, int target);

    const TLinkedProgram &m_Program;
    const int m_Always;
    const std::map<int, int> m_Enabling;
    std::map<TEntry, TReach> m_Known;
    std::vector<int> m_Path; // entries of the routines that are being followed, outermost first
};

// Returns a bit for each interrupt that may occur. If the code of these interrupts sets other interrupt
// enable bits, adds these bits to "enabled".
int TWalk::PossibleInterrupts(int &enabled) const {
    int possible = m_Always;
    for (std::size_t i = 0; i < m_Program.chip.interrupts.size(); ++i) {
        const auto &[entry, enabling, others] = m_Program.chip.interrupts[i];
        if ((enabled & enabling) == enabling && (others == 0 || (enabled & others))) possible |= 1 << i;
    }
    int more = enabled;
    for (const auto &[interrupt, bits] : m_Enabling)
        if (possible >> interrupt & 1) more |= bits;
    if (more == enabled) return possible;
    enabled = more;
    return PossibleInterrupts(enabled);
}

TWalk::TState TWalk::StateAfter(const TLinkedProgram::TStep &step, TState state) const {
    const std::string &name = step.instruction->mnemonic;
    const auto [target, second] = step.operands;
    const bool isBit = name.starts_with("BC") || name.starts_with("BS"), isTest = name.starts_with("BT"),
               isStore = name == "MOVWF" || name == "MOVWX", isClear = name == "CLRF" || name == "CLRX";
    const int w = state.w;
    if (name == "MOVLW")
        state.w = target;
    else if (!isBit && !isTest && !isStore && !isClear)
        state.w = -1;
    // Storing W saves the program's value. Only code in assembler does this directly: C code
    // calls ISR_SaveData.
    if (isStore) state.owners &= ~Program;
    if (target != m_Program.chip.enableRegister || isTest) return state;
    if (isBit)
        state.enabled = name[1] == 'S' ? state.enabled | 1 << second : state.enabled & ~(1 << second);
    else if (isClear)
        state.enabled = 0;
    else if (isStore)
        state.enabled = w < 0 ? 0xFF : w;
    else if (step.instruction->ShiftedSecondMask() != 1 || second != 1)
        return state; // the instruction does not change the register
    else if (name.starts_with("AND"))
        state.enabled &= w < 0 ? 0xFF : w;
    else
        state.enabled |= name.starts_with("IOR") && w >= 0 ? w : 0xFF;
    return state;
}

// Interrupt functions in C call ISR_SaveData first and ISR_RestoreData last. For these two routines, returns
// whose values W and the flags contain after the call. Returns 0 for all other routines.
int TWalk::OwnerAfterCall(int routine) const {
    const auto *called = RoutineAt(routine);
    if (!called || called->isFromC) return 0;
    if (called->name.starts_with("ISR_SaveData")) return Interrupt;
    return called->name.starts_with("ISR_RestoreData") ? Program : 0;
}

static bool ChangesWOrFlags(const TLinkedProgram::TStep &step) {
    static const std::set<std::string> neither = {"CALL",  "CLRWDT", "GOTO", "LCALL", "LGOTO", "MOVWF",
                                                  "MOVWR", "MOVWX",  "NOP",  "RET",   "RETI",  "SLEEP"};
    const std::string &name = step.instruction->mnemonic;
    const bool staysInRegister =
        step.operands.second == 1 && (name.starts_with("SWAP") || name.ends_with("SZ"));
    return !name.starts_with("B") && !staysInRegister && !neither.contains(name);
}

bool TWalk::IsTableRow(int address) const {
    const auto word = m_Program.code.find(address);
    if (word == m_Program.code.end() || !word->second.instruction) return false;
    const std::string &name = word->second.instruction->mnemonic;
    return name.ends_with("GOTO") || name == "RETLW";
}

const TWalk::TReach &TWalk::Follow(const TEntry &entry) {
    const auto [known, isNew] = m_Known.try_emplace(entry);
    TReach &reach = known->second;
    if (!isNew) return reach;
    m_Path.push_back(entry.address);
    reach.deepest.resize(1 + m_Program.chip.interrupts.size());
    std::map<int, TState> states;
    std::vector<int> open;
    const auto go = [&](int address, TState state) {
        if (!m_Program.code.contains(address)) return;
        const auto [found, isFirst] = states.try_emplace(address, state);
        TState &before = found->second;
        const TState both{before.enabled | state.enabled, before.owners | state.owners,
                          before.w == state.w ? state.w : -1};
        if (!isFirst && both == before) return;
        before = both;
        open.push_back(address);
    };
    go(entry.address, {entry.enabled, entry.owners, -1});
    while (!open.empty()) {
        const int address = open.back();
        open.pop_back();
        const TLinkedProgram::TStep &step = m_Program.code.at(address);
        visited.insert(address);
        if (!step.instruction) continue;
        TState state = states.at(address);
        const int possible = PossibleInterrupts(state.enabled);
        reach.interrupts |= possible;
        interrupts |= possible;
        for (std::size_t kind = 0; kind < reach.deepest.size(); ++kind)
            if (kind == 0 || possible >> (kind - 1) & 1)
                reach.deepest[kind].levels = std::max(reach.deepest[kind].levels, 0);

        const std::string &name = step.instruction->mnemonic;
        const int target = step.operands.first;
        if ((state.owners & Program) && ChangesWOrFlags(step)) reach.NoteDamage({address});
        // The interrupt ends, but the program's values have not been restored.
        if ((state.owners & Interrupt) && name == "RETI") reach.NoteDamage({address});
        if (name.starts_with("RET")) {
            reach.returns = true;
            reach.endsInterrupt |= name == "RETI";
            reach.enabled |= state.enabled;
            reach.owners |= state.owners;
        } else if (name.ends_with("GOTO")) {
            if (RoutineAt(target)) Use(target, possible, address);
            go(target, state);
        } else if (name.ends_with("CALL")) {
            const bool isOpen = std::find(m_Path.begin(), m_Path.end(), target) != m_Path.end();
            if (isOpen) {
                AddRecursion(address, target);
                go(address + 1, state);
                continue;
            }
            const int owner = state.owners ? OwnerAfterCall(target) : 0;
            const TReach &callee = Call(address, {target, state.enabled, owner ? 0 : state.owners}, reach);
            if (state.owners & owner) reach.NoteDamage({address}); // values saved or restored twice
            if (callee.returns) go(address + 1, {callee.enabled, owner ? owner : callee.owners, -1});
        } else {
            const TState next = StateAfter(step, state);
            go(address + 1, next);
            if (name.starts_with("BT") || name.ends_with("SZ")) go(address + 2, next);
            if (target == ProgramCounterLow && (step.operands.second == 1 || name == "MOVWF"))
                for (int row = address + 1; IsTableRow(row); ++row)
                    go(row, next);
        }
    }
    m_Path.pop_back();
    return reach;
}

const TWalk::TReach &TWalk::Call(int address, const TEntry &target, TReach &reach) {
    const TReach &callee = Follow(target);
    reach.interrupts |= callee.interrupts;
    const auto *caller = RoutineAt(m_Path.back()), *called = RoutineAt(target.address);
    if (called &&
        (!caller || caller->variableMemory != called->variableMemory || called->variableMemory.empty()))
        Use(target.address, callee.interrupts, address);
    for (std::size_t kind = 0; kind < reach.deepest.size(); ++kind)
        if (const int levels = callee.deepest[kind].levels;
            levels >= 0 && levels + 1 > reach.deepest[kind].levels)
            reach.deepest[kind] = {levels + 1, address, target};
    if (std::vector<int> calls = callee.damage; !calls.empty()) {
        calls.push_back(address);
        reach.NoteDamage(std::move(calls));
    }
    return callee;
}

void TWalk::AddRecursion(int call, int target) {
    std::string names;
    bool isFromC = false;
    for (auto entry = std::find(m_Path.begin(), m_Path.end(), target); entry != m_Path.end(); ++entry) {
        const auto *routine = RoutineAt(*entry);
        isFromC |= routine && routine->isFromC;
        names += NameOf(*entry) + " > ";
    }
    if (isFromC)
        recursions.push_back(
            {{call}, "recursive calls \"" + names + NameOf(target) + "\" may overwrite local variables"});
}

// Returns the addresses of the calls in the deepest chain, innermost first.
std::vector<int> TWalk::CallsTo(TEntry entry, std::size_t kind) const {
    std::vector<int> calls;
    for (;;) {
        const TDeepest &deepest = m_Known.at(entry).deepest[kind];
        if (deepest.levels <= 0) break;
        calls.insert(calls.begin(), deepest.call);
        entry = deepest.next;
    }
    return calls;
}

std::string TWalk::Names(const TEntry &entry, std::size_t kind) const {
    std::string names = NameOf(entry.address);
    const auto calls = CallsTo(entry, kind);
    for (auto call = calls.rbegin(); call != calls.rend(); ++call) {
        const int target = m_Program.code.at(*call).operands.first;
        names += " > " + NameOf(target);
        if (const auto *routine = RoutineAt(target); routine && routine->variableMemory == Operators) break;
    }
    return names;
}

// Returns the routine to which the code at an entry jumps, or "entry" itself if the code does anything else.
// Instructions that select the page may precede the jump.
int TWalk::RoutineOfEntry(int entry) const {
    for (int address = entry;; ++address) {
        const auto step = m_Program.code.find(address);
        if (step == m_Program.code.end() || !step->second.instruction) return entry;
        const std::string &name = step->second.instruction->mnemonic;
        if (name.ends_with("GOTO")) return step->second.operands.first;
        if (!name.starts_with("B")) return entry;
    }
}

std::string TWalk::NameOf(int entry) const {
    const auto *routine = RoutineAt(entry) ? RoutineAt(entry) : RoutineAt(RoutineOfEntry(entry));
    return routine ? routine->name : Format("0x%04X", static_cast<unsigned>(entry));
}

// Returns TReach::damage for an interrupt function in C. Returns nothing for an interrupt function in
// assembler, because it may save W and the flags in another way.
std::vector<int> TWalk::DamageInC(const TEntry &entry) const {
    const auto *routine = RoutineAt(RoutineOfEntry(entry.address));
    return routine && routine->isFromC ? m_Known.at(entry).damage : std::vector<int>();
}

// Warns if an interrupt may overwrite variables that the program is using, because the interrupt can call a
// routine that the program is executing. The runtime routines for "*", "/" and "%" are treated as one
// routine, because they store their operands in the same memory.
void AddSharedRoutines(const TLinkedProgram &program, const TWalk &walk, const TWalk &handler, int interrupt,
                       std::vector<TCallWarning> &warnings) {
    std::set<std::string> reported;
    for (const auto &[entry, use] : handler.routines)
        for (const auto &[other, otherUse] : walk.routines) {
            const auto &routine = program.routines.at(entry), &interrupted = program.routines.at(other);
            const bool isShared = !routine.variableMemory.empty() &&
                                  routine.variableMemory == interrupted.variableMemory &&
                                  (otherUse.interrupts >> interrupt & 1);
            if (isShared && reported.insert(routine.variableMemory).second)
                warnings.push_back({{use.call},
                                    "\"" + routine.name + "\" in interrupt \"" +
                                        handler.NameOf(program.chip.interrupts[interrupt].entry) +
                                        "\" may overwrite variables of \"" + interrupted.name +
                                        "\" in the main program"});
        }
}

// Warns if the chip's return stack is too small. Only the deepest chain of calls is reported.
void AddDeepestCalls(const TLinkedProgram &program, const TWalk &walk, const std::map<int, TWalk> &handlers,
                     std::vector<TCallWarning> &warnings) {
    const TWalk::TEntry start{program.code.begin()->first};
    int most = program.chip.stackLevels;
    TCallWarning warning;
    const auto note = [&](int levels, std::size_t kind, const std::string &interrupt) {
        if (levels <= most) return;
        most = levels;
        warning = {walk.CallsTo(start, kind),
                   "possible stack overflow: calls \"" + walk.Names(start, kind) + "\"" + interrupt +
                       Format(" need %d levels; the chip has %d", levels, program.chip.stackLevels)};
    };
    note(walk.Levels(start, 0), 0, "");
    for (const auto &[i, handler] : handlers) {
        const TWalk::TEntry entry = TWalk::OfInterrupt(program.chip.interrupts[i]);
        const int levels = walk.Levels(start, i + 1);
        if (levels >= 0)
            note(levels + 1 + handler.Levels(entry, 0), i + 1,
                 " and interrupt \"" + handler.Names(entry, 0) + "\"");
    }
    if (program.chip.stackLevels > 0 && most > program.chip.stackLevels) warnings.push_back(warning);
}

} // namespace

void TLinkedProgram::AddRoutine(int address, const std::string &label, bool isFromC,
                                const std::set<std::string> &variables) {
    const bool hasVariables = std::any_of(variables.begin(), variables.end(), [&](const std::string &name) {
        return name.starts_with(label + "@") || name.starts_with(label + "?_") || name == label + "?temp";
    });
    routines.try_emplace(address,
                         TRoutine{::NameOf(label), isFromC, hasVariables ? Format("%d", address) : ""});
}

void TLinkedProgram::AddRuntime(int address, const std::string &label) {
    static const std::map<std::string, std::string> operators = {
        {"multiply4", "*"}, {"divide4", "/"}, {"divide4s", "/"}, {"remainder4", "%"}, {"remainder4s", "%"}};
    const auto found = operators.find(label);
    if (found != operators.end())
        routines.try_emplace(address, TRoutine{found->second, false, Operators});
    else
        routines.try_emplace(address, TRoutine{::NameOf(label)});
}

std::vector<TCallWarning> CheckCalls(const TLinkedProgram &program) {
    if (program.code.empty()) return {};
    const TWalk::TEntry start{program.code.begin()->first};
    std::map<int, int> enabling;   // the interrupt enable bits that each interrupt's code may set
    std::map<int, TWalk> handlers; // by the interrupt's number
    for (std::size_t i = 0; i < program.chip.interrupts.size(); ++i) {
        TWalk handler(program, 0, {});
        const auto &reach = handler.Follow(TWalk::OfInterrupt(program.chip.interrupts[i]));
        if (!reach.endsInterrupt) continue;
        enabling[static_cast<int>(i)] = reach.enabled;
        handlers.emplace(i, std::move(handler));
    }
    TWalk first(program, 0, enabling);
    first.Follow(start);
    int always = 0;
    // If the main program itself executes the code at the entry of an interrupt, the interrupt is not used.
    std::erase_if(handlers, [&](const auto &handler) {
        return first.visited.contains(program.chip.interrupts[handler.first].entry);
    });
    // If no code seems to enable an interrupt, the check assumes that it may occur at any time.
    for (const auto &[i, handler] : handlers)
        always |= ~first.interrupts & 1 << i;
    TWalk walk(program, always, enabling);
    walk.Follow(start);

    std::vector<TCallWarning> warnings = walk.recursions;
    for (const auto &[i, handler] : handlers) {
        warnings.insert(warnings.end(), handler.recursions.begin(), handler.recursions.end());
        AddSharedRoutines(program, walk, handler, i, warnings);
        const TWalk::TEntry entry = TWalk::OfInterrupt(program.chip.interrupts[i]);
        if (const auto damage = handler.DamageInC(entry); !damage.empty())
            warnings.push_back(
                {damage, "interrupt \"" + handler.NameOf(entry.address) +
                             "\" does not preserve the registers; call \"ISR_SaveData\" first and "
                             "\"ISR_RestoreData\" last"});
    }
    AddDeepestCalls(program, walk, handlers, warnings);
    std::set<std::string> reported;
    std::erase_if(warnings,
                  [&](const TCallWarning &warning) { return !reported.insert(warning.text).second; });
    return warnings;
}
