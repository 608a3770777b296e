import { type ChildProcess, spawn } from "node:child_process";
import { Socket } from "node:net";

/**
 * Hears which programs run. When nobody is there to tell it more, it ends them with all that they have started:
 * a service that is killed can't do that itself.
 */
const GUARD_SCRIPT = `
running=" "
while read -r news program; do
  case $news in
    began) running="$running$program " ;;
    ended) running="\${running%% $program *} \${running#* $program }" ;;
  esac
done
for program in $running; do kill -s KILL -- "-$program"; done
`;

let guard: Socket | undefined;

/**
 * Lets a program end with this process, whatever ends that. The program has to lead a group of its own, see
 * `apartFromTerminal`. Windows does the same by itself for those that belong to the service's group.
 */
export function endWithService(program: ChildProcess): void {
  const { pid } = program;
  if (process.platform === "win32" || pid === undefined) return;
  guard ??= startGuard();
  guard?.write(`began ${pid}\n`);
  program.once("exit", () => guard?.write(`ended ${pid}\n`));
}

function startGuard(): Socket | undefined {
  const shell = spawn("sh", ["-c", GUARD_SCRIPT], {
    // Whoever ends the service's whole group would end the guard first.
    detached: true,
    stdio: ["pipe", "ignore", "ignore"],
  });
  shell.on("error", console.error);
  const { stdin } = shell;
  if (!(stdin instanceof Socket)) return undefined;
  stdin.on("error", console.error);
  // This process doesn't wait for the guard, but the guard for this process.
  shell.unref();
  stdin.unref();
  return stdin;
}
