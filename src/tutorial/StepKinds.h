#pragma once

// Whatever a lesson can do in a step.
void AddStepKinds();
