/*
 * Makes a command from a number, for tests that run long random sequences. NewCommand seeds the
 * generator and then chooses between the commands made here, which work on a CommandTarget, and
 * those that a derived class supplies for its own kind of document.
 */
#include "Tests/App/Commands/RandomCommands.h"

#include "App/Commands/Paint/ApplyMaterialCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClearCommand.h"
#include "App/Commands/Structure/GroupCommand.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Commands/Transform/TransformCommands.h"

Command* RandomCommands::NewCommand(unsigned number)
{
    // Seeding anew makes the choice independent of what was drawn before, so a number can be
    // repeated by itself.
    random.seed(number);
    return Chance(45) ? NewCommonCommand() : NewCommandOfItsKind();
}

Matrix4 RandomCommands::SomeMatrix()
{
    Matrix4 matrix;
    // One matrix in ten has no extent in x. It flattens what it is applied to and cannot be
    // inverted.
    matrix.Scale(Chance(10) ? 0 : Between(0.7f, 1.4f), Between(0.7f, 1.4f), 1);
    matrix.RotateZ(Between(-180, 180));
    matrix.Translate(Between(0, 60), Between(0, 60), 0);
    return matrix;
}

Command* RandomCommands::NewCommonCommand()
{
    const CommandTarget target = window->Target();
    // Functions rather than finished commands, so that one command is created and just its random
    // values are drawn. The declared return type brings the different classes to Command*.
    const std::function<Command*()> makers[] = {
        [&] { return new ScaleCommand(target, SomeMatrix()); },
        [&] { return new RotateCommand(target, SomeMatrix()); },
        [&] { return new TransformCommand(target, SomeMatrix(), false, false); },
        [&] {
            // If the copies cannot be prepared, the unique_ptr deletes the command and null tells
            // the caller that it does not apply.
            auto duplicate = std::make_unique<TransformCommand>(target, SomeMatrix(), true, true);
            return duplicate->PostDuplicate() ? duplicate.release() : nullptr;
        },
        [&] { return new AlignCommand(target); },
        [&] { return new AlignAlongAxisCommand1(target); },
        [&] { return new AlignAlongAxisCommand2(target); },
        [&] { return new AlignAlongAxisCommand3(target); },
        [&] { return new GroupCommand(target); },
        [&] { return new UngroupCommand(target); },
        [&] { return new CutCommand(target); },
        [&] { return new HideObjectsCommand(target, HideObjectsCommand::Mode(kUndoHideSelection + Below(4))); },
        [&] { return new HideObjectsCommand(target, HideObjectsCommand::kShowAll); },
        [&] { return new LockCommand(target, LockCommand::Mode(Chance(20))); },
        [&] { return new UnlockCommand(target, UnlockCommand::Mode(Chance(70))); },
        [&] {
            PaintAttribute material;
            material.fillColor = ColorValue::Gray(Between(0, 1));
            material.strokeColor = Chance(50) ? ColorValue() : ColorValue::Gray(0);
            material.SetBlends(Chance(50) ? 8 : -1);
            const int32_t source = Chance(50) ? ApplyMaterialCommand::kPerPart : 0;
            // Any combination of the eight lowest field bits can come up, even none.
            return new ApplyMaterialCommand(target, Attributes(), material, static_cast<uint32_t>(Below(256)), source);
        },
    };
    // Adding or removing a maker changes which command a number stands for.
    return makers[Below(static_cast<int>(std::size(makers)))]();
}
