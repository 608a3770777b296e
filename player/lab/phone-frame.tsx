import { useEffect, useRef } from "react";

const PHONE =
  "Mozilla/5.0 (Linux; Android 14; Phone) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0.0.0 Mobile Safari/537.36";

/**
 * This page once more, on what it takes for a phone. Code asks for the kind of device while it loads,
 * so the answer has to be there before.
 */
export function PhoneFrame() {
  const frame = useRef<HTMLIFrameElement>(null);

  useEffect(() => {
    const phone = frame.current?.contentWindow;
    if (phone) openPage(phone);
  }, []);

  return <iframe ref={frame} title="Phone" className="h-[56rem] w-full border" />;
}

async function openPage(phone: Window): Promise<void> {
  const page = await (await fetch(location.href)).text();
  Object.defineProperty(phone.navigator, "userAgent", { value: PHONE });
  // The frame keeps its window, and takes the address of this page.
  phone.document.open();
  phone.document.write(page);
  phone.document.close();
}
