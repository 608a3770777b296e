import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { getScriptStyleList, useErrorToast } from "#app";
import type { ScriptStyle } from "#app/contract";

const auto: ScriptStyle = { id: "auto", title: "Auto" };

/** The styles that scripts can be written in: those of the service, and the user's own. */
export function useScriptStyles() {
  const {
    data = [],
    error,
    refetch,
  } = useQuery({
    queryKey: ["script styles"],
    queryFn: getScriptStyleList,
  });
  const showError = useErrorToast();
  useEffect(() => {
    if (error) showError(error);
  }, [error, showError]);
  return {
    builtIn: [auto, ...data.filter((style) => !isOwnStyle(style))],
    own: data.filter(isOwnStyle),
    refetch,
  };
}

const isOwnStyle = ({ custom_content }: ScriptStyle) => Boolean(custom_content);
