#pragma once

// What there is to do: quests, today's tasks, achievements.
void InstallQuests();
