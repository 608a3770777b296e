import { useEffect, useEffectEvent } from "react";

type LeaveHandler = (leave: BeforeUnloadEvent) => void;

const handlers = new Set<{ priority: number; handle: LeaveHandler }>();

function runHandlers(leave: BeforeUnloadEvent) {
  const inOrder = [...handlers].sort((a, b) => a.priority - b.priority);
  for (const { handle } of inOrder) handle(leave);
}

/**
 * Runs the handler when the window is about to close or to load anew; the lowest priority comes first. A
 * handler that cancels the event lets the user decide.
 */
export function useLeaveHandler(handler: LeaveHandler, { priority }: { priority: number }): void {
  const run = useEffectEvent(handler);
  useEffect(() => {
    const entry = { priority, handle: (leave: BeforeUnloadEvent) => run(leave) };
    handlers.add(entry);
    // Registered by all, and once for all.
    window.addEventListener("beforeunload", runHandlers);
    return () => {
      handlers.delete(entry);
      if (handlers.size === 0) window.removeEventListener("beforeunload", runHandlers);
    };
  }, [priority]);
}
