// What the windows share that spend something on one request: race change, rename and mail.
import { translate } from "../../../core/text";
import { isConnectionError } from "../../../net/replies";
import { FormWindow } from "../shared/form-window";
import "./tickets.css";

export class TicketWindow extends FormWindow {
  constructor(title: string, className: string) {
    super(title, `ecwin ${className}`, "ecmsg");
  }

  /** The reply; "lost" when nobody knows what the server did, null when the request never left. */
  protected send<Reply>(request: Promise<Reply>): Promise<Reply | "lost" | null> {
    return request.catch((error: unknown) => (isConnectionError(error) ? "lost" : null));
  }

  protected noteLostAnswer(): void {
    this.note(translate("ยังไม่ได้รับคำตอบ กรุณาตรวจสอบกระเป๋า / จดหมายก่อนลองใหม่"), true);
  }
}
